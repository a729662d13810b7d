// Browsers bring character sets and ways to Base64 of their own, so these tests run there too.
import './text/Base64.test';
import './ByteArray.test';
