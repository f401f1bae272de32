#pragma once

#include "ui/editor/VictoryScreen.h"

namespace tarnwick
{

/// A level that was tried out is won. The way on leads back to the editor.
class PlaytestSuccessScreen : public VictoryScreen
{
public:
    static void Describe(TypeOf<PlaytestSuccessScreen>& type);

    void Show() { appear(); }
    void OnBackToLevelEditorClicked();
};

} // namespace tarnwick
