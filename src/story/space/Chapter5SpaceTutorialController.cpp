#include "story/space/Chapter5SpaceTutorialController.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Rectangle.h"
#include "story/space/SpaceCombatManager.h"
#include "ui/UIManager.h"
#include "ui/story/Chapter5SpaceTutorialUI.h"

namespace tarnwick
{

namespace
{
void lockLasers(bool areLocked)
{
    if (SpaceCombatManager* space = SpaceCombatManager::Instance())
        space->SetLaserDisabledForTutorial(areLocked);
}
} // namespace

void Chapter5SpaceTutorialController::Describe(TypeOf<Chapter5SpaceTutorialController>& type)
{
    using Self = Chapter5SpaceTutorialController;
    type.Field("TutorialUITemplate", &Self::TutorialUITemplate);
    type.Method("ShowTutorialUI1_Lasers", &Self::ShowTutorialUI1_Lasers).CallFromAnimation();
    type.Method("ShowTutorialUI2_Missiles", &Self::ShowTutorialUI2_Missiles).CallFromAnimation();
    type.Method("ShowTutorialUI3_EvasiveManeuvers", &Self::ShowTutorialUI3_EvasiveManeuvers).CallFromAnimation();
    type.Method("HideUI", &Self::HideUI).CallFromAnimation();
    type.Method("DestroyUI", &Self::DestroyUI).CallFromAnimation();
}

void Chapter5SpaceTutorialController::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::SpaceCombatTutorialFinished, this,
                                                     &Chapter5SpaceTutorialController::onTutorialFinished);
}

void Chapter5SpaceTutorialController::onTutorialFinished() { Self().Destroy(); }

void Chapter5SpaceTutorialController::OnDestroyed()
{
    DestroyUI();
    lockLasers(false);
}

Chapter5SpaceTutorialUI& Chapter5SpaceTutorialController::panels()
{
    if (!_tutorialUI)
    {
        _tutorialUI =
            App::Current().World.Instantiate(*TutorialUITemplate, Placement(UIManager::Instance()->UIRoot->Self()));
        _tutorialUI->Self().MakeFirst();
    }
    return *_tutorialUI;
}

void Chapter5SpaceTutorialController::ShowTutorialUI1_Lasers() { panels().ShowTutorial1_Laser(); }

void Chapter5SpaceTutorialController::ShowTutorialUI2_Missiles()
{
    panels().ShowTutorial2_Missiles();
    lockLasers(true);
}

void Chapter5SpaceTutorialController::ShowTutorialUI3_EvasiveManeuvers() { panels().ShowTutorial3_EvasiveManeuvers(); }

void Chapter5SpaceTutorialController::HideUI()
{
    if (_tutorialUI)
        _tutorialUI->Hide();
    lockLasers(false);
}

void Chapter5SpaceTutorialController::DestroyUI()
{
    if (_tutorialUI)
        _tutorialUI->Self().Destroy();
    _tutorialUI = nullptr;
}

} // namespace tarnwick
