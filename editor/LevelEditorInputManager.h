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

    /// No pause, no dialog, and nobody types.
    static bool AreKeysFree();
    /// Keys and pointer may move the view: nor is a shortcut being pressed.
    static bool IsViewFree();
};

} // namespace tarnwick
