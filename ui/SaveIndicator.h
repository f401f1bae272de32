#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// The small picture that says that something is being saved. A scene load does not end it.
class SaveIndicator : public Component
{
public:
    /// For so many real seconds; 0 or less until it is hidden. A time that is running already stays as it is.
    void Show(float duration);
    /// After so many real seconds; 0 or less at once.
    void Hide(float duration);
    /// As the last scene left it, for one second more.
    void ShouldShowSaveUIIconOnStart();

    void OnDisabled() override { _isHiding = false; }

private:
    Routine hideAfter(float duration);

    bool _isHiding = false;
};

} // namespace tarnwick
