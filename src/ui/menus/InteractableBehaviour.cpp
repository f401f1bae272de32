#include "ui/menus/InteractableBehaviour.h"

#include "engine/ui/CanvasGroup.h"
#include "ui/menus/EscMenu.h"

namespace tarnwick
{

void InteractableBehaviour::OnOpened()
{
    EscMenu::OnEscMenuOpen().Add(this, &InteractableBehaviour::disableInteractions);
    if (!_canvasGroup)
        _canvasGroup = Find<CanvasGroup>();
    if (!_canvasGroup)
        _canvasGroup = Self().Add<CanvasGroup>();
}

void InteractableBehaviour::OnClosed()
{
    EscMenu::OnEscMenuOpen().Remove(this, &InteractableBehaviour::disableInteractions);
    // This panel will not be notified when the pause menu closes.
    if (_canvasGroup)
        disableInteractions(false);
}

void InteractableBehaviour::disableInteractions(bool disable) { _canvasGroup->Interactable = !disable; }

} // namespace tarnwick
