-- `require` finds built-in modules, and the game's modules, plain or signed. Older function names of Lua exist, too.

local plain = require 'modules.plain'
assert(plain.answer == 42 and require 'modules.plain' == plain)
assert(require 'modules.signed' == 'signed')

local found, message = pcall(require, 'modules.missing')
assert(not found and message:find("no file 'modules/missing.lua' in the game", 1, true))
found, message = pcall(require, 'hero')
assert(not found and message:find "^module 'hero' not found:%s+it is in src: write require 'src%.hero'", message)
found, message = pcall(require, 'modules.broken')
assert(not found and message:find('modules/broken.lua:1:', 1, true), message)

assert(require 'cjson'.encode {1, 2} == '[1,2]' and require 'mime.core'.b64 'abc' == 'YWJj')
assert(require 'socket.core'.gettime() > 0)
assert(math.mod(7, 4) == 3 and ('a,b'):gfind('%a')() == 'a')
