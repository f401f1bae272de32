#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

/// A zone of the room in which the players of a co-op run wait for one another.
class CoopTrigger : public LevelEditorBaseTrigger
{
public:
    /// It fires when nobody is waited for any more.
    bool OnWaitingRoomOver = true;

    static void Describe(TypeOf<CoopTrigger>& type);

protected:
    void addEventListeners() override;

private:
    void onCoopWaitingForPlayersComplete();
};

} // namespace tarnwick
