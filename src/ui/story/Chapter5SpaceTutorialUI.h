#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The three panels that explain how to fight in a ship. The last one closes after ten seconds of play, which ends the
/// tutorial.
class Chapter5SpaceTutorialUI : public Component
{
public:
    Ref<Object> TutorialRoot1_Laser, TutorialRoot2_Missiles, TutorialRoot3_EvasiveManeuvers;

    static void Describe(TypeOf<Chapter5SpaceTutorialUI>& type);

    void ShowTutorial1_Laser() { show(*TutorialRoot1_Laser); }
    void ShowTutorial2_Missiles() { show(*TutorialRoot2_Missiles); }
    void ShowTutorial3_EvasiveManeuvers() { show(*TutorialRoot3_EvasiveManeuvers); }
    void Hide() { Self().SetActive(false); }

    void OnFrame() override;

private:
    void show(Object& root);

    /// Seconds for which the last panel stays visible.
    float wtime = 10;
};

} // namespace tarnwick
