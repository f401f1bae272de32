#pragma once
#include "story/garbage/GarbageManager.h"
