#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Chapter5SpaceTutorialUI;

/// Shows the player how to fight in a ship, panel by panel, controlled by an animation of the level. It is removed once
/// the player has finished the lesson.
class Chapter5SpaceTutorialController : public Component
{
public:
    Ref<Chapter5SpaceTutorialUI> TutorialUITemplate;

    static void Describe(TypeOf<Chapter5SpaceTutorialController>& type);

    void ShowTutorialUI1_Lasers();
    /// Lasers are disabled from now on, until the panels are hidden.
    void ShowTutorialUI2_Missiles();
    void ShowTutorialUI3_EvasiveManeuvers();
    void HideUI();
    void DestroyUI();

    void OnStarted() override;
    void OnDestroyed() override;

private:
    Chapter5SpaceTutorialUI& panels();
    void onTutorialFinished();

    Ref<Chapter5SpaceTutorialUI> _tutorialUI;
};

} // namespace tarnwick
