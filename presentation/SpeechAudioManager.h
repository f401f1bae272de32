#pragma once
#include "presentation/speech/SpeechAudioManager.h"
