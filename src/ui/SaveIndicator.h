#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// The small icon that shows that the game is saving. It stays visible across scene loads.
class SaveIndicator : public Component
{
public:
    /// Shows the icon for `duration` real seconds, or until Hide is called if `duration` is 0 or less. If the icon is
    /// already due to disappear, that time does not change.
    void Show(float duration);
    /// Hides the icon after `duration` real seconds, or at once if `duration` is 0 or less.
    void Hide(float duration);
    /// If the icon was visible when the last scene ended, shows it for one more second.
    void ShouldShowSaveUIIconOnStart();

    void OnDisabled() override { _isHiding = false; }

private:
    Routine hideAfter(float duration);

    bool _isHiding = false;
};

} // namespace tarnwick
