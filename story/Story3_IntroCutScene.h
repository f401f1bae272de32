#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Opens the story's third chapter: the player chooses upgrades for the two humans who got away. There is one only
/// then.
class Story3_IntroCutScene : public Singleton<Story3_IntroCutScene>
{
public:
    bool IsSelectingUpgradesForHuman2() const
    {
        NotYet();
        return false;
    }
    /// On to the second human, or to the mission.
    void OnUpgradeConfirmButtonClicked() { NotYet(); }
    void StartUpgradeSequenceForHuman1() { NotYet(); }
};

} // namespace tarnwick
