/*
 * Plays a clip at the object when it touches something tagged as environment, subject to the time
 * since the last sound, the way travelled, the distance to the player and the AudioManager's
 * consent. A clip has to be set beforehand; without one, contacts stay silent.
 */
#include "presentation/effects/PlaySoundOnHitGround.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/util/Tags.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"

namespace tarnwick
{

void PlaySoundOnHitGround::SetClip(const std::string& name)
{
    AudioLibrary* library = AudioLibrary::Instance();
    // Several takes win over a single clip of the same name. An unknown name leaves the present
    // clips in place.
    if (const auto* takes = library ? library->GetAudioClips(name) : nullptr)
        SetClip(*takes);
    else if (const auto* clip = library ? library->GetAudioClip(name) : nullptr)
        SetClip(*clip);
}

void PlaySoundOnHitGround::OnContactBegin(const Contact& contact)
{
    constexpr double pause = 0.33;
    constexpr float leastWay = 0.33f, farthestHeard = 12;
    const double now = Time().Now;
    if (now <= _lastTimePlayedSound + pause || !Tags::IsEnvironment(contact.Other.Self().Tag))
        return;
    // The position is stored even if no sound follows, so a rolling object is measured from
    // contact to contact and its short steps do not add up.
    const Vector3 before = std::exchange(_positionOfLastCollision, Position());
    if (std::exchange(_hasCollided, true) && Distance(before, _positionOfLastCollision) < leastWay)
        return;
    AudioManager* sounds = AudioManager::Instance();
    if (CharacterTracker::Instance()->GetDistanceToPlayer(Position()) > farthestHeard || !sounds ||
        !sounds->ShouldPlayLowPrioritySound())
        return;
    if (!_audioClips.empty())
        sounds->PlayClipAtTransform(_audioClips, Self());
    else if (_audioClip.Clip)
        sounds->PlayClipAtTransform(_audioClip, Self());
    _lastTimePlayedSound = now;
}

} // namespace tarnwick
