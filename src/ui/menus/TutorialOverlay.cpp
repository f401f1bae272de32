#include "ui/menus/TutorialOverlay.h"

#include "core/foundation/TimeManager.h"
#include "core/input/InputManager.h"
#include "engine/ui/Button.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void TutorialOverlay::Describe(TypeOf<TutorialOverlay>& type)
{
    type.Method("OnOKClicked", &TutorialOverlay::OnOKClicked);
}

void TutorialOverlay::Show()
{
    Self().SetActive(true);
    if (InputManager* input = InputManager::Instance())
        input->SetControllerSelectTargetDelayed(&FindBelow<Button>()->Self());
    TimeManager::Instance()->OnGamePaused();
}

void TutorialOverlay::OnOKClicked()
{
    GameUIRoot& root = *GameUIRoot::Instance();
    Hide();
    FocusOn(nullptr);
    if (!root.OpenTutorial() && !root.EscMenu->IsOpen())
        TimeManager::Instance()->OnGameUnPaused();
}

} // namespace tarnwick
