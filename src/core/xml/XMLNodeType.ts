/*
 * Numbers the kinds of node; `XMLParser` hands out tags of just two, elements and texts.
 */
import { defineConstants } from '../../kernel/constants';

export const XMLNodeType = defineConstants(
  'flash.xml::XMLNodeType',
  {
    ELEMENT_NODE: 1,
    TEXT_NODE: 3,
    CDATA_NODE: 4,
    PROCESSING_INSTRUCTION_NODE: 7,
    COMMENT_NODE: 8,
    DOCUMENT_TYPE_NODE: 10,
    XML_DECLARATION: 13,
  },
  { final: true, type: 'uint' },
);
