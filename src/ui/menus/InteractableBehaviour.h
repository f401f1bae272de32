#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class CanvasGroup;

/// Base of the panels that take no input while the pause menu covers them. Overrides of its callbacks must call the
/// base version.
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
