#include "ui/SaveIndicator.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// True if the icon should be visible.
struct SaveIndicatorState
{
    bool IsActive = false;
};
bool& isActive() { return App::Current().Kept<SaveIndicatorState>().IsActive; }
} // namespace

void SaveIndicator::Show(float duration)
{
    Self().SetActive(true);
    isActive() = true;
    if (duration > 0)
        Hide(duration);
}

void SaveIndicator::Hide(float duration)
{
    if (duration > 0)
    {
        if (!_isHiding && IsActiveAndEnabled())
            Start(hideAfter(duration));
        return;
    }
    Self().SetActive(false);
    isActive() = false;
}

Routine SaveIndicator::hideAfter(float duration)
{
    _isHiding = true;
    co_await RealSeconds(duration);
    Hide(0);
}

void SaveIndicator::ShouldShowSaveUIIconOnStart()
{
    if (isActive())
        Show(1);
    else
        Hide(0);
}

} // namespace tarnwick
