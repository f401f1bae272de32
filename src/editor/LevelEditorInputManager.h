#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// The editor's keys for copy, paste, duplicate and delete. They apply to selected keyframes if there are any, and
/// otherwise to placed objects.
class LevelEditorInputManager : public Singleton<LevelEditorInputManager>
{
public:
    void OnFrame() override;

    /// False while the game is paused, a dialog is open, or the user is typing.
    static bool AreKeysFree();
    /// True if keys and pointer may move the view: in addition, no shortcut is being pressed.
    static bool IsViewFree();
};

} // namespace tarnwick
