// What most tests of the game include, compiled once for all of them.
#include "game/precompiled.h"
#include "tests/precompiled.h"
