/*
 * Listens to the owner of its body part and adds effects when that owner dies. Death sets off one
 * explosion with sounds and sparks, while a hit that severs parts puts sparks on each of them
 * shortly afterwards, if the owner has died by then.
 */
#include "presentation/effects/CreateParticlesOnDeath.h"
#include "combat/effects/AttackManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void CreateParticlesOnDeath::Describe(TypeOf<CreateParticlesOnDeath>& type)
{
    type.Field("ParticleLocation", &CreateParticlesOnDeath::ParticleLocation);
}

void CreateParticlesOnDeath::OnStarted()
{
    _bodyPart = Find<MechBodyPart>();
    Character* owner = _bodyPart ? _bodyPart->GetOwner() : nullptr;
    if (!owner)
        return;
    owner->AddDeathListener({this, &CreateParticlesOnDeath::explode});
    owner->AddDamagedListener({this, &CreateParticlesOnDeath::onDamaged});
}

void CreateParticlesOnDeath::explode()
{
    // The flag is set by the first call, so repeated calls do nothing.
    if (std::exchange(_hasExploded, true))
        return;
    createSparksOn(_bodyPart);
    const Vector3 where = ParticleLocation->Position();
    AttackManager::Instance()->CreateEmperorHeadExplosionVFX(where);
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->EmperorExplosion, where);
    AudioManager::Instance()->PlayClipAtPosition(AudioLibrary::Instance()->EmperorSparks, where, 0.33f);
}

void CreateParticlesOnDeath::createSparksOn(MechBodyPart* bodyPart)
{
    if (!bodyPart)
        return;
    Object* sparks = AttackManager::Instance()->CreateEmperorHeadSparksVFX(ParticleLocation->Position());
    if (!sparks)
        return;
    sparks->SetPosition(bodyPart->GetVolumeWorldCenterPosition());
    // Keeping the world pose leaves the sparks at the part's centre, and as its child they follow
    // the part.
    sparks->SetParent(&bodyPart->Self(), Keep::WorldPose);
}

void CreateParticlesOnDeath::onDamaged(std::span<const Ref<BaseBodyPart>> severed)
{
    // The routine gets its own copy of the list, because the span may no longer be valid after the
    // wait.
    if (!severed.empty())
        Start(sparkLater({severed.begin(), severed.end()}));
}

Routine CreateParticlesOnDeath::sparkLater(std::vector<Ref<BaseBodyPart>> severed)
{
    co_await Seconds(0.2f);
    if (!_bodyPart || _bodyPart->HasLivingOwner())
        co_return;
    for (BaseBodyPart* part : severed)
        createSparksOn(part ? part->As<MechBodyPart>() : nullptr);
}

} // namespace tarnwick
