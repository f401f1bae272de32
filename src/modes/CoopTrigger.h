#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

/// A zone in the waiting room of a co-op run.
class CoopTrigger : public LevelEditorBaseTrigger
{
public:
    /// If true, it fires when the run no longer waits for players.
    bool OnWaitingRoomOver = true;

    static void Describe(TypeOf<CoopTrigger>& type);

protected:
    void addEventListeners() override;

private:
    void onCoopWaitingForPlayersComplete();
};

} // namespace tarnwick
