/** Loads every class of tags that files can hold; they register themselves with the factory. */
import './actionTags';
import './buttonTags';
import './fileTags';
import './fontTags';
import './genericTags';
import './soundTags';
import './structureTags';
import './symbolTags';
import './TagDefineBits';
import './TagDefineBitsLossless';
import './TagDefineFont';
import './TagDefineMorphShape';
import './TagDefineShape';
import './TagDefineSprite';
import './TagDefineText';
import './TagPlaceObject';
import './videoTags';
