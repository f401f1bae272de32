#pragma once
#include "engine/describe/TypeOf.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

namespace tarnwick
{

/// Where the last fight may be: its scale is the size of that place.
class BattleRoyaleFinalZoneSpawner : public Component
{
public:
    /// Seconds.
    float TotalTimeToClose = 30;
    /// How many times as wide and as long the border is at first.
    float BorderStartScaleX = 10, BorderStartScaleZ = 10;
    /// Shows that in the editor.
    Ref<Object> BorderBoxPreview;

    static void Describe(TypeOf<BattleRoyaleFinalZoneSpawner>& type);
    void OnStarted() override;
    void OnFrame() override;
};

/// Closes in on the last players of a match. All peers know when it began, and so each of them moves the border itself.
/// What it does to those outside is a matter of what hangs below the border.
class BattleRoyaleFinalZone : public EntityEventListener<BattleRoyaleFinalZoneState>
{
public:
    Ref<Object> BorderScaleRoot;

    static void Describe(TypeOf<BattleRoyaleFinalZone>& type);

    /// On the server, once.
    void Initialize(const BattleRoyaleFinalZoneSpawner& spawner);
    bool HasClosed() const { return _hasClosed; }
    /// On the server: the match is decided, and the winner may stand where he likes.
    void HoldFire();

    void OnPhysicsStep() override;
    void Attached() override;

private:
    void onLocalScaleChanged();

    bool _hasClosed = false;
};

} // namespace tarnwick
