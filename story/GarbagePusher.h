#pragma once
#include "story/garbage/GarbagePusher.h"
