#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// The editor's keys for copying, pasting, duplicating and deleting: of key frames where some are selected, else of
/// placed objects.
class LevelEditorInputManager : public Singleton<LevelEditorInputManager>
{
public:
    void OnFrame() override;

    /// Keys and pointer may move the view: no pause, no dialog, nobody types, and no shortcut is being pressed.
    static bool IsViewFree();
};

} // namespace tarnwick
