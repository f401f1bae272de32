#pragma once
#include "tests/robot/body/BodyWorld.h"
#include <gtest/gtest.h>
