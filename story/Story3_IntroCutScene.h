#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class FirstPersonMover;

/// Opens the story's third chapter in the hideout of the two humans who got away. The player chooses what each of their
/// robots can do, while they stand there and wait; then both are built, and the mission begins. It stands in the level,
/// and is gone afterwards. Whoever goes on from a later place does not see it.
class Story3_IntroCutScene : public Singleton<Story3_IntroCutScene>
{
public:
    Ref<Object> Camera;
    Ref<Object> FirstHumanContainer, SecondHumanContainer;

    static void Describe(TypeOf<Story3_IntroCutScene>& type);

    // What its clip calls.
    void StartIntroMusic();
    void SetCitySkybox();
    void SetIndoorSkybox();
    void RefreshHideoutRobotAnimations();

    /// Also back from the second human.
    void StartUpgradeSequenceForHuman1();
    /// On to the second human, or to the mission.
    void OnUpgradeConfirmButtonClicked();
    bool IsSelectingUpgradesForHuman2() const { return _isSelectingUpgradesForHuman2; }

    void OnStarted() override;
    void OnDestroyed() override;

private:
    void onGameRestarted();
    bool shouldSkip() const;
    void begin();
    void startUpgradeSequenceForHuman2();
    void choose(double delay);
    void showUpgrades();
    void startMission();
    void setStaged(bool value);

    Ref<FirstPersonMover> _firstHumanRobot, _secondHumanRobot;
    bool _isSelectingUpgradesForHuman2 = false;
    bool _hasAddedEventListeners = false;
    bool _isStaged = false;
};

} // namespace tarnwick
