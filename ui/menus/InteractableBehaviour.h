#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class CanvasGroup;

/// Base of the panels that take no input while the pause menu lies over them. Whoever overrides one of its callbacks
/// calls it too.
class InteractableBehaviour : public GamePanel
{
public:
    void OnOpened() override;
    void OnClosed() override;

protected:
    virtual void disableInteractions(bool disable);

private:
    Ref<CanvasGroup> _canvasGroup;
};

} // namespace tarnwick
