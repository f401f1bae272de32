#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class HideFromLevelEditor;

/// Moves the editor's camera.
class LevelEditorCameraManager : public Singleton<LevelEditorCameraManager>
{
public:
    /// It is switched off while it stands in the camera's way.
    void TrackHideableArenaObject(HideFromLevelEditor&) { NotYet(); }
};

} // namespace tarnwick
