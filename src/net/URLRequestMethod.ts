/*
 * Names the HTTP methods as constants whose values equal their names.
 */
import { defineConstants } from '../kernel/constants';

export const URLRequestMethod = defineConstants(
  'flash.net::URLRequestMethod',
  { POST: 'POST', GET: 'GET', PUT: 'PUT', DELETE: 'DELETE', HEAD: 'HEAD', OPTIONS: 'OPTIONS' },
  { final: true },
);
