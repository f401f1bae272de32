#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The three panels that explain how a ship fights. The last one ends the lesson after ten seconds of play.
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

    /// Seconds that the last panel is still to be seen.
    float wtime = 10;
};

} // namespace tarnwick
