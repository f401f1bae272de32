#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Opens the level editor, and brings the player back into it after a playtest.
class LevelEditorManager : public Singleton<LevelEditorManager>
{
public:
    /// It is to open as soon as the gameplay scene has been loaded anew.
    static bool ShouldLaunchLevelEditorFromTitleScreen();
    /// The title screen is gone already.
    void Initialize();

    /// Saves the edited level and plays a copy of it, at that difficulty, as soon as the scene has been loaded anew.
    static void GoToPlaytest(int difficultyIndex);
    static void GoBackToLevelEditorFromPlaytest();
};

} // namespace tarnwick
