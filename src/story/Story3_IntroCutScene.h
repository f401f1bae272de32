#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class FirstPersonMover;

/// Opens the third chapter of the story, in the hideout of the two escaped humans. While their robots wait, the player
/// chooses upgrades for each of them. Then both are built, and the mission begins. This object is part of the level,
/// and is destroyed afterwards. Players who continue from a later point do not see it.
class Story3_IntroCutScene : public Singleton<Story3_IntroCutScene>
{
public:
    Ref<Object> Camera;
    Ref<Object> FirstHumanContainer, SecondHumanContainer;

    static void Describe(TypeOf<Story3_IntroCutScene>& type);

    // Called by its animation.
    void StartIntroMusic();
    void SetCitySkybox();
    void SetIndoorSkybox();
    void RefreshHideoutRobotAnimations();

    /// Also used to return from the second human.
    void StartUpgradeSequenceForHuman1();
    /// Continues with the second human, or starts the mission.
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
