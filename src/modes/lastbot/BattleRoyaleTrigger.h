#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

/// Fires when a match of Last Bot Standing reaches the selected phases.
class BattleRoyaleTrigger : public LevelEditorBaseTrigger
{
public:
    bool ForMatchAboutToStartServer = false, ForWaitingRoomClosing = false, ForFinalArea = false;

    static void Describe(TypeOf<BattleRoyaleTrigger>& type);

protected:
    void addEventListeners() override;
    bool firesOnEveryPeer() const override { return !ForMatchAboutToStartServer; }

private:
    void onMatchAboutToStart();
    void onProgressChanged();
};

} // namespace tarnwick
