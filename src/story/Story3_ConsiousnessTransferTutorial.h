#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;

/// Teaches the player to change bodies. The ally goes to this place, where the player cannot follow, and waves. A text
/// shows which key to press. The lesson ends when the player has changed bodies, when somebody dies, or when the ally
/// is sent elsewhere.
class Story3_ConsiousnessTransferTutorial : public Component
{
public:
    Ref<Object> TutorialTextTemplate;

    static void Describe(TypeOf<Story3_ConsiousnessTransferTutorial>& type);
    /// For players who have gone on without the lesson. From then on, the touch controls have the button, too.
    void EndLesson();
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    void begin();
    void end();
    void removeText();
    void onPlayerTeamOverrideMoveTargetSet();
    void onConsciousnessTransferComplete();
    void onCharacterKilled(Character* character);

    bool _hasOverridenWaveAnimation = false;
    bool _haveAddedListeners = false;
    /// True from the time it is shown until the end of the lesson.
    bool _isCalling = false;
    Ref<Object> _tutorialText;
};

} // namespace tarnwick
