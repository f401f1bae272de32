#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Opens and leaves the level editor.
class LevelEditorManager : public Singleton<LevelEditorManager>
{
public:
    /// It is to open as soon as the gameplay scene has been loaded anew.
    static bool ShouldLaunchLevelEditorFromTitleScreen()
    {
        NotYet();
        return false;
    }
    void Initialize() { NotYet(); }
    static void GoBackToLevelEditorFromPlaytest() { NotYet(); }
};

} // namespace tarnwick
