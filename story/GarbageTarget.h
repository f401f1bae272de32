#pragma once
#include "story/garbage/GarbageTarget.h"
