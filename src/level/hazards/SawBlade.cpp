/*
 * Runs saw blades along a straight path and creates them from the markers in a level. The spawner
 * fills in the blade's state once, and from then on each physics step derives the position from
 * that state and the server's clock, so no positions need to be sent. The direction of travel
 * decides which of the two cutting areas is active. A request to stop is only remembered, and
 * takes effect when the blade next turns around at its start.
 */
#include "level/hazards/SawBlade.h"
#include "combat/weapons/BladeCutArea.h"
#include "engine/audio/SoundSource.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "flow/GameModeManager.h"
#include "flow/LevelHazard.h"
#include "level/triggers/WhoEntered.h"
#include "net/schema/EntityTemplateTable.h"
#include "presentation/effects/Rotator.h"

namespace tarnwick
{

// --- The blade ---

void SawBlade::Describe(TypeOf<SawBlade>& type)
{
    type.Field("FrontBladeArea", &SawBlade::FrontBladeArea);
    type.Field("BackBladeArea", &SawBlade::BackBladeArea);
    type.Field("BladeRotator", &SawBlade::BladeRotator);
}

void SawBlade::Attached()
{
    if (const std::string sections = SectionsOf(Self()); IsOwner() && !sections.empty())
        State()->SectionID = sections;
    State()->StartPosition.AddCallback(this, &SawBlade::UpdateTransformFromState);
    State()->EndPosition.AddCallback(this, &SawBlade::UpdateTransformFromState);
    State()->StartOffsetFraction.AddCallback(this, &SawBlade::UpdateTransformFromState);
    State()->Rotation.AddCallback(this, &SawBlade::UpdateTransformFromState);
    State()->SectionID.AddCallback(this, &SawBlade::onSectionsChanged);
    // The owner needs no first update here, because createHazard places the blade after it has
    // filled in the state.
    if (IsOwner())
        return;
    UpdateTransformFromState();
    onSectionsChanged();
}

void SawBlade::UpdateTransformFromState()
{
    const Vector3 start = State()->StartPosition, end = State()->EndPosition;
    // The rotation is set only here. The physics step changes nothing but the position.
    Self().SetPose(LerpUnclamped(start, end, State()->StartOffsetFraction), Quaternion::FromEuler(State()->Rotation));
}

void SawBlade::StopWhenReturnedToStart()
{
    if (!_disableStopAtEndOfLevel)
        _shouldStopWhenReturnedToStart = true;
}

void SawBlade::OnPhysicsStep()
{
    if (_isResting || _isDetached || !State() || !TheSession().IsConnected())
        return;
    const float moveTime = State()->MoveTime;
    // Both divisions below need a usable MoveTime. With zero or NaN, the blade stays where it is.
    if (moveTime == 0 || std::isnan(moveTime))
        return;
    // During a tick, the blade is already at its position for the end of the tick.
    const float time =
        moveTime * State()->StartOffsetFraction + (Time().ServerTime() - State()->StartServerTime + Time().Step);
    if (!std::isfinite(time))
        return;
    // For a MoveTime of 4 and a time of 7, the part is fmod(7, 4) / 4 = 0.75 and the trip number
    // is 1. That is odd, so the blade is on its way back, with three quarters of it done.
    const Vector3 start = State()->StartPosition, end = State()->EndPosition;
    const Vector3 way = (end - start) * (std::fmod(time, moveTime) / moveTime);
    const bool movesTowardsEnd = std::fmod(std::floor(time / moveTime), 2.0f) == 0;
    Self().SetPosition(movesTowardsEnd ? start + way : end - way);
    setCutting(FrontBladeArea, movesTowardsEnd);
    setCutting(BackBladeArea, !movesTowardsEnd);
    // The change from the way back to the way out marks the return to the start. This must come
    // after setCutting, which has just switched on the front area's damage; in the other order, a
    // resting blade would still cut.
    if (movesTowardsEnd && !_wasMovingTowardsEnd && _shouldStopWhenReturnedToStart)
        rest();
    _wasMovingTowardsEnd = movesTowardsEnd;
}

/// Each trip is a separate attack, which does not remember what the last one touched.
void SawBlade::setCutting(BladeCutArea* area, bool isCutting)
{
    // This is called in every step, but only a change gets past here. SetDamageActive therefore
    // starts one attack per trip and not one per step.
    if (!area || area->Self().IsActiveSelf() == isCutting)
        return;
    area->Self().SetActive(isCutting);
    if (isCutting)
        area->SetDamageActive(true);
}

/// Called when its section hides it. It must not cut what it had touched before when it is shown again.
void SawBlade::OnDisabled()
{
    // Once the blade is shown again and still runs, the next physics step finds both areas off and
    // starts a new attack with the right one.
    setCutting(FrontBladeArea, false);
    setCutting(BackBladeArea, false);
}

void SawBlade::rest()
{
    constexpr double fadeTime = 1;
    // Nothing resets this, so OnPhysicsStep returns early from now on and the blade keeps its last
    // position.
    _isResting = true;
    if (BladeRotator)
    {
        BladeRotator->SetEnabled(false);
        if (SoundSource* hum = BladeRotator->Find<SoundSource>())
            hum->FadeOut(fadeTime);
    }
    for (const Ref<BladeCutArea>& area : {FrontBladeArea, BackBladeArea})
        if (area)
            area->SetDamageActive(false);
}

/// A blade that has stopped throws aside anything that falls onto it.
void SawBlade::OnTriggerEnter(Collider& other)
{
    constexpr float speed = 15, rise = 0.3f;
    RigidBody* body = other.Body();
    if (!_isResting || !body || IsPassedOver(other))
        return;
    Vector3 aside = other.Position() - Position();
    // The real height difference is replaced by a fixed rise of 0.3, so things always fly upwards.
    // With a sideways distance of 0.4, the direction becomes 0.8 sideways and 0.6 up, which gives
    // speeds of 12 and 9. The closer to the centre, the steeper the throw.
    aside.Y = rise * aside.Unit().Length();
    body->SetVelocity(aside.Unit() * speed);
}

// --- Its spawner ---

void SawBladeSpawner::Describe(TypeOf<SawBladeSpawner>& type)
{
    type.Field("TravelDistance", &SawBladeSpawner::TravelDistance).IncludeInLevelEditor({.MinValue = 0});
    // A blade with a MoveTime of 0 would not move at all, which the minimum of 1 rules out in the
    // editor.
    type.Field("MoveTime", &SawBladeSpawner::MoveTime).IncludeInLevelEditor({.MinValue = 1});
    type.Field("OffsetFraction", &SawBladeSpawner::OffsetFraction).IncludeInLevelEditor({.MinValue = 0});
    type.Field("UseTravelDistanceValue", &SawBladeSpawner::UseTravelDistanceValue);
    type.Field("IsMindSpaceSawblade", &SawBladeSpawner::IsMindSpaceSawblade);
    type.Field("IsStoryModeCeilingSawblade", &SawBladeSpawner::IsStoryModeCeilingSawblade);
    type.Field("MoveToTransform", &SawBladeSpawner::MoveToTransform);
    type.Field("PathCube", &SawBladeSpawner::PathCube);
    type.Field("StopAtEndOfLevel", &SawBladeSpawner::StopAtEndOfLevel);
}

Vector3 SawBladeSpawner::GetEndPositionWorld() const
{
    // MoveToTransform must be set if UseTravelDistanceValue is off, because it is used here
    // without a check.
    return UseTravelDistanceValue ? Self().PointToWorld({0, 0, TravelDistance}) : MoveToTransform->Position();
}

void SawBladeSpawner::createHazard()
{
    // If both flags are set, the ceiling blade wins.
    const EntityTemplateId kind = IsStoryModeCeilingSawblade ? EntityTemplateTable::SawBladeWithCeilingHolder
                                  : IsMindSpaceSawblade      ? EntityTemplateTable::SawBladeMindSpace
                                                             : EntityTemplateTable::SawBlade;
    SawBlade& blade = *TheSession().Instantiate(kind).Find<SawBlade>();
    addToLevel(blade.Self());
    SawBladeState& state = *blade.State();
    state.StartPosition = Position();
    state.Rotation = Self().LocalEuler();
    state.EndPosition = GetEndPositionWorld();
    state.MoveTime = MoveTime;
    state.StartOffsetFraction = OffsetFraction;
    state.StartServerTime = Time().ServerTime();
    state.SectionID = copySectionsTo(blade.Self());
    // This reads the state and must follow the assignments above. markWay in turn needs the
    // position that is set here.
    blade.UpdateTransformFromState();
    blade.SetDisableStopAtEndOfLevel(!StopAtEndOfLevel);
    markWay(blade.Position());
}

/// Creates the markers that enemies try to kick their opponents into.
void SawBladeSpawner::markWay(const Vector3& from) const
{
    constexpr float spacing = 10;
    constexpr int most = 100; // limited, because levels also come from other players
    const Vector3 end = GetEndPositionWorld(), step = (end - from).Unit() * spacing;
    const auto mark = [&](const Vector3& at)
    {
        Object& marker = App::Current().World.Create("Hazard");
        marker.SetParent(Self().Parent());
        marker.SetPosition(at);
        marker.Add<LevelHazard>();
    };
    // For a way of 35, the count is 3, which marks 0, 10 and 20, and the end gets its own marker.
    // A way shorter than 10 has only the one at the end.
    const int count = std::clamp(CutToInt(std::floor(Distance(from, end) / spacing)), 0, most);
    for (int i = 0; i < count; ++i)
        mark(from + step * static_cast<float>(i));
    mark(end);
}

void SawBladeSpawner::OnFrame()
{
    // The last observed distance starts at -1, below the editor's minimum of 0, so the first frame
    // in the editor already adjusts the path.
    if (!GameModeManager::IsInLevelEditor() || TravelDistance == _lastObservedTravelDistance)
        return;
    _lastObservedTravelDistance = TravelDistance;
    if (MoveToTransform)
        MoveToTransform->SetPosition(GetEndPositionWorld());
    if (!PathCube)
        return;
    const Vector3 scale = PathCube->LocalScale();
    PathCube->SetLocalScale({scale.X, scale.Y, TravelDistance});
    // The cube is centred on its position. With a distance of 8, a cube one unit long is stretched
    // to 8 and centred at 4, so it reaches from the spawner to the end.
    PathCube->SetLocalPosition({0, 0, TravelDistance * 0.5f});
}

} // namespace tarnwick
