#include "ui/story/Chapter5SpaceTutorialUI.h"
#include "core/foundation/GlobalEventManager.h"

namespace tarnwick
{

void Chapter5SpaceTutorialUI::Describe(TypeOf<Chapter5SpaceTutorialUI>& type)
{
    type.Field("TutorialRoot1_Laser", &Chapter5SpaceTutorialUI::TutorialRoot1_Laser);
    type.Field("TutorialRoot2_Missiles", &Chapter5SpaceTutorialUI::TutorialRoot2_Missiles);
    type.Field("TutorialRoot3_EvasiveManeuvers", &Chapter5SpaceTutorialUI::TutorialRoot3_EvasiveManeuvers);
}

void Chapter5SpaceTutorialUI::show(Object& root)
{
    Self().SetActive(true);
    for (Object* one : {TutorialRoot1_Laser.Get(), TutorialRoot2_Missiles.Get(), TutorialRoot3_EvasiveManeuvers.Get()})
        one->SetActive(one == &root);
}

void Chapter5SpaceTutorialUI::OnFrame()
{
    if (!TutorialRoot3_EvasiveManeuvers->IsActive())
        return;
    wtime -= Time().Delta;
    if (wtime <= 0)
        DispatchEvent(GlobalEvents::SpaceCombatTutorialFinished);
}

} // namespace tarnwick
