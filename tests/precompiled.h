// What most tests include, compiled once for all of them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/precompiled.h"
#include "engine/scene/scenes.h"
