#include "ui/widgets/GamePanel.h"

#include "engine/ui/Cover.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

bool GamePanel::isModal() const { return Find<Cover>(); }

bool GamePanel::StepBack(const BackPress&)
{
    if (!isModal())
        return false;
    Hide();
    return true;
}

void GamePanel::countAsOpen(bool isOpen)
{
    if (GameUIRoot* root = GameUIRoot::Instance())
        root->CountPanel(*this, isOpen);
}

void GamePanel::OnEnabled()
{
    countAsOpen(true);
    OnOpened();
}

void GamePanel::OnDisabled()
{
    countAsOpen(false);
    OnClosed();
}

} // namespace tarnwick
