/*
 * Plays the cheer of an audience member with a name, an amount and particles that fit the number
 * of bits. AnimateCheering moves the member into Container, fills the labels and starts a timer;
 * OnFrame ends the cheer when the time is up, and StopCheering gives the member back to its
 * section. A second timer then destroys this object or returns it to its pool. In both timers -1
 * means that nothing is pending. An emote that arrives during the cheer replaces the plain
 * particles.
 */
#include "presentation/audience/AudienceCheerAnimator.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/animation/Animator.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "presentation/audience/AudienceSections.h"
#include "twitch/TwitchChatClient.h"

namespace tarnwick
{

void AudienceCheerAnimator::Describe(TypeOf<AudienceCheerAnimator>& type)
{
    using T = AudienceCheerAnimator;
    type.Field("Container", &T::Container);
    type.Field("UsernameLabel", &T::UsernameLabel);
    type.Field("CheerAmountLabel", &T::CheerAmountLabel);
    type.Field("CheerBGRenderer", &T::CheerBGRenderer);
    type.Field("CheerGemRenderer", &T::CheerGemRenderer);
// The macro joins the number onto the member names, so SIZE(100) adds Particles100,
// EmoticonParticles100, CheerBG100 and CheerGem100.
#define SIZE(bits)                                                                                                     \
    type.Field("Particles" #bits, &T::Particles##bits);                                                                \
    type.Field("EmoticonParticles" #bits, &T::EmoticonParticles##bits);                                                \
    type.Field("CheerBG" #bits, &T::CheerBG##bits);                                                                    \
    type.Field("CheerGem" #bits, &T::CheerGem##bits);
    SIZE(1)
    SIZE(100)
    SIZE(1000)
    SIZE(5000)
    SIZE(10000)
#undef SIZE
}

void AudienceCheerAnimator::OnCreated() { _animator = Find<Animator>(); }

std::vector<AudienceCheerAnimator::Size> AudienceCheerAnimator::sizes() const
{
    // Sorted from large to small because sizeOfCheer takes the first match. The last entry starts
    // at 0, so any number from 0 up finds one.
    return {{10000, Particles10000, EmoticonParticles10000, CheerBG10000, CheerGem10000},
            {5000, Particles5000, EmoticonParticles5000, CheerBG5000, CheerGem5000},
            {1000, Particles1000, EmoticonParticles1000, CheerBG1000, CheerGem1000},
            {100, Particles100, EmoticonParticles100, CheerBG100, CheerGem100},
            {0, Particles1, EmoticonParticles1, CheerBG1, CheerGem1}};
}

AudienceCheerAnimator::Size AudienceCheerAnimator::sizeOfCheer() const
{
    const std::vector<Size> all = sizes();
    // 1500 bits fail 10000 and 5000 and match 1000.
    return *std::ranges::find_if(all, [this](const Size& size) { return _numBits >= size.LeastBits; });
}

void AudienceCheerAnimator::AnimateCheering(Object& audienceMember, AudienceSectionAnimated& audienceSectionAnimated,
                                            float cheerDuration, int numBits, const std::string& username,
                                            const std::string& msgEmoteData)
{
    _ownerSection = audienceSectionAnimated;
    _audienceMember = audienceMember;
    // The pose is saved before SetParent, after which the local values would be relative to
    // Container.
    _originalPosition = audienceMember.Position();
    _originalRotation = audienceMember.LocalEuler();
    _originalScale = audienceMember.LocalScale();
    audienceMember.SetParent(Container);
    _numBits = numBits;
    _timeToStopCheering = Time().Now + cheerDuration;
    // Cancels a return to the pool still pending from the cheer before.
    _timeToDestroy = -1;
    _animator->Play("Cheer1");

    const Size size = sizeOfCheer();
    switchOffParticles();
    size.Particles->SetActive(true);
    CheerBGRenderer->Material = size.Background;
    CheerGemRenderer->Material = size.Gem;
    UsernameLabel->Text = username;
    CheerAmountLabel->Text = std::to_string(numBits);
    ++_cheer;
    if (msgEmoteData.empty())
        return;
    // The callback may come after this cheer has ended or the next has begun. The number and the
    // timer show that, and a late emote is dropped.
    const auto take = [this, cheer = _cheer](const std::shared_ptr<Sprite>& emote)
    {
        if (cheer == _cheer && _timeToStopCheering > 0)
            showEmote(emote);
    };
    showEmote(TwitchChatClient::Instance()->GetEmoteCache().GetSprite(
        msgEmoteData, Callback<const std::shared_ptr<Sprite>&>(*this, take)));
}

void AudienceCheerAnimator::showEmote(const std::shared_ptr<Sprite>& emote)
{
    if (!emote)
        return;
    switchOffParticles();
    Object& shown = *sizeOfCheer().EmoticonParticles;
    ParticleSystem& particles = *shown.Find<ParticleSystem>();
    // A copy keeps the new texture away from other users of the same material.
    particles.Material = particles.Material->Copy();
    particles.Material->SetTexture("_MainTex", emote->Picture);
    shown.SetActive(true);
}

void AudienceCheerAnimator::switchOffParticles()
{
    for (const Size& size : sizes())
    {
        size.Particles->SetActive(false);
        size.EmoticonParticles->SetActive(false);
    }
}

void AudienceCheerAnimator::OnFrame()
{
    // A cheer of 5 seconds begun at 100 stops after 105, and the object is given up about a
    // quarter of a second later.
    if (_timeToStopCheering > 0 && Time().Now > _timeToStopCheering)
        StopCheering();
    if (_timeToDestroy > 0 && Time().Now > _timeToDestroy)
    {
        _timeToDestroy = -1;
        Find<PooledTemplateReference>()->DestroyOrReturnToPool();
    }
}

void AudienceCheerAnimator::StopCheering()
{
    // A cheer that has already stopped is not undone twice.
    if (_timeToStopCheering < 0)
        return;
    _timeToStopCheering = -1;
    // The parent comes first, because the saved local rotation and scale would otherwise be
    // applied relative to Container.
    _audienceMember->SetParent(&_ownerSection->Self());
    _audienceMember->SetPosition(_originalPosition);
    _audienceMember->SetLocalEuler(_originalRotation);
    _audienceMember->SetLocalScale(_originalScale);
    _ownerSection->OnAudienceAnimationFinished(*_audienceMember);
    _animator->Play("Idle");
    _timeToDestroy = Time().Now + 0.25;
    switchOffParticles();
}

} // namespace tarnwick
