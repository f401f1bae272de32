#pragma once
#include "presentation/speech/ISpeechAnimator.h"
