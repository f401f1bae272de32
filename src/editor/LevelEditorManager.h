#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Opens the level editor, and returns to it after a playtest.
class LevelEditorManager : public Singleton<LevelEditorManager>
{
public:
    /// True if the editor should open as soon as the gameplay scene has reloaded.
    static bool ShouldLaunchLevelEditorFromTitleScreen();
    /// Call this after leaving the title screen.
    void Initialize();

    /// Saves the edited level, and starts a playtest of a copy at that difficulty once the scene has reloaded.
    static void GoToPlaytest(int difficultyIndex);
    static void GoBackToLevelEditorFromPlaytest();
};

} // namespace tarnwick
