#pragma once
#include "engine/describe/TypeOf.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

namespace tarnwick
{

/// Marks a possible place for the final fight. Its scale is the size of the zone.
class BattleRoyaleFinalZoneSpawner : public Component
{
public:
    /// In seconds.
    float TotalTimeToClose = 30;
    /// The initial size of the border, as a multiple of its final size.
    float BorderStartScaleX = 10, BorderStartScaleZ = 10;
    /// Shows the initial size in the editor.
    Ref<Object> BorderBoxPreview;

    static void Describe(TypeOf<BattleRoyaleFinalZoneSpawner>& type);
    void OnStarted() override;
    void OnFrame() override;
};

/// Closes in on the last players of a match. All peers know when it started, so each of them moves the border itself.
/// The objects below the border determine what happens to players outside.
class BattleRoyaleFinalZone : public EntityEventListener<BattleRoyaleFinalZoneState>
{
public:
    Ref<Object> BorderScaleRoot;

    static void Describe(TypeOf<BattleRoyaleFinalZone>& type);

    /// Call it once, on the server.
    void Initialize(const BattleRoyaleFinalZoneSpawner& spawner);
    bool HasClosed() const { return _hasClosed; }
    /// For the server: the match has been decided, and the winner can go anywhere.
    void HoldFire();

    void OnPhysicsStep() override;
    void Attached() override;

private:
    void onLocalScaleChanged();

    bool _hasClosed = false;
};

} // namespace tarnwick
