#pragma once
#include "presentation/speech/SpeakerNames.h"
