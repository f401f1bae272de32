#pragma once

#include "ui/editor/PlaytestSuccessScreen.h"

namespace tarnwick
{

/// The same for a whole challenge.
class ChallengePlaytestSuccessScreen : public PlaytestSuccessScreen
{
public:
    static void Describe(TypeOf<ChallengePlaytestSuccessScreen>& type) { type.Base<PlaytestSuccessScreen>(); }
};

} // namespace tarnwick
