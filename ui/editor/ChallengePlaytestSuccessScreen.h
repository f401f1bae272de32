#pragma once

#include "ui/editor/VictoryScreen.h"

namespace tarnwick
{

/// A challenge that was tried out is won.
class ChallengePlaytestSuccessScreen : public VictoryScreen
{
public:
    static void Describe(TypeOf<ChallengePlaytestSuccessScreen>& type);

    void Show() { appear(); }
    void OnBackToLevelEditorClicked();
};

} // namespace tarnwick
