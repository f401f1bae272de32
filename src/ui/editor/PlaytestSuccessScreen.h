#pragma once

#include "ui/editor/VictoryScreen.h"

namespace tarnwick
{

/// Shown when a level has been won during a playtest. "Continue" leads back to the editor.
class PlaytestSuccessScreen : public VictoryScreen
{
public:
    static void Describe(TypeOf<PlaytestSuccessScreen>& type);

    void Show() { appear(); }
    void OnBackToLevelEditorClicked();
};

} // namespace tarnwick
