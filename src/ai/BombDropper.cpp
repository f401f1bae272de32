#include "ai/BombDropper.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/Grenade.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/session/Session.h"
#include "net/schema/LevelObjectEvents.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
/// Bombs fall from below the nearest roof, if that is at most `highestRoof` above the origin.
constexpr float highestRoof = 10, aboveGround = 0.5f;
} // namespace

void BombDropper::Describe(TypeOf<BombDropper>& type)
{
    type.Field("BombsToDrop", &BombDropper::BombsToDrop);
    type.Field("TimeBetweenBombDrops", &BombDropper::TimeBetweenBombDrops);
    type.Field("DropForce", &BombDropper::DropForce);
    type.Field("BombRangeWidth", &BombDropper::BombRangeWidth);
    type.Field("BombRangeHeight", &BombDropper::BombRangeHeight);
    type.Field("SoundEveryNDrops", &BombDropper::SoundEveryNDrops);
}

void BombDropper::OnCreated() { _ownerCharacter = Find<Character>(); }

void BombDropper::DropBombsThen(Object* originTransform, Callback<> afterBombDropAction)
{
    _bombsLeftToDrop = BombsToDrop;
    _originTransform = originTransform;
    _afterBombsAllDroppedAction = std::move(afterBombDropAction);
    _timeToNextBombDrop = Time().Now + TimeBetweenBombDrops.GetRandomValue();
    if (auto* robot = dynamic_cast<FirstPersonMover*>(_ownerCharacter.Get()); robot && robot->HasCharacterModel())
        robot->GetCharacterModel()->PlayLegs("Jump_Prepare");
    if (const Session& session = TheSession(); session.IsServer() && !session.IsSinglePlayer())
    {
        auto event = BombDropperStartEvent::Create(GlobalTargets::AllClients);
        event->OwnerNetworkID = _ownerCharacter->GetNetworkID();
        event->Send();
    }
}

void BombDropper::OnEvent(BombDropperStartEvent& event)
{
    if (_ownerCharacter && _ownerCharacter->IsAttachedAndAlive() && _ownerCharacter->HasNetworkID(event.OwnerNetworkID))
        DropBombsThen(&Self(), {});
}

void BombDropper::OnFrame()
{
    if (Time().Now <= _timeToNextBombDrop)
        return;
    if (_bombsLeftToDrop > 0)
        dropBomb();
    if (_bombsLeftToDrop != 0 || !_afterBombsAllDroppedAction)
        return;
    _bombsLeftToDrop = -1;
    std::exchange(_afterBombsAllDroppedAction, {})();
}

void BombDropper::dropBomb()
{
    --_bombsLeftToDrop;
    _timeToNextBombDrop = Time().Now + TimeBetweenBombDrops.GetRandomValue();
    if (!_originTransform)
        return;
    playDropSound();
    if (TheSession().IsServer())
        createBomb();
}

void BombDropper::playDropSound()
{
    const bool isFirst = BombsToDrop == _bombsLeftToDrop + 1;
    if (isFirst || --_soundInNDrops == 0)
        _soundInNDrops = SoundEveryNDrops;
    else if (_bombsLeftToDrop > 0)
        return;
    AudioManager::Instance()->PlayOn("MortarFireShort", *_originTransform);
}

void BombDropper::createBomb() const
{
    const Object& origin = *_originTransform;
    const Hit ground = PhysicsManager::FindWallOrFloor(
        Cast::Along(origin.Position() + Vector3::Up() * highestRoof, -Vector3::Up(), highestRoof));
    Grenade& bomb = ProjectileManager::Instance()->CreateMortarProjectile(_ownerCharacter);
    bomb.Self().SetPose(ground ? ground.Point + Vector3::Up() * aboveGround : origin.Position(), origin.Rotation());
    const float right = BombRangeWidth.GetRandomValue(), forward = BombRangeHeight.GetRandomValue();
    bomb.Throw(Vector3::Up() * -DropForce + Right() * right + Forward() * forward);
}

} // namespace tarnwick
