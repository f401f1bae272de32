#pragma once
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Takes the pictures of the editor's library.
class LevelEditorScreenshotManager
{
public:
    static bool IsTakingScreenshots()
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
