#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Animator;
class AudienceSectionAnimated;
class Label;
class MeshRenderer;
class Sprite;

/// Lifts a member of the audience out of their row, below a sign with the name of the viewer who cheers and the amount.
/// There are five sizes of cheers, starting at 1, 100, 1000, 5000 and 10000 bits.
class AudienceCheerAnimator : public Component
{
public:
    /// Animated. The cheering member is attached to it.
    Ref<Object> Container;
    Ref<Label> UsernameLabel, CheerAmountLabel;
    Ref<Object> Particles1, Particles100, Particles1000, Particles5000, Particles10000;
    /// Shown instead of the normal particles, with the picture of an emote.
    Ref<Object> EmoticonParticles1, EmoticonParticles100, EmoticonParticles1000, EmoticonParticles5000,
        EmoticonParticles10000;
    std::shared_ptr<Material> CheerBG1, CheerBG100, CheerBG1000, CheerBG5000, CheerBG10000;
    std::shared_ptr<Material> CheerGem1, CheerGem100, CheerGem1000, CheerGem5000, CheerGem10000;
    Ref<MeshRenderer> CheerBGRenderer, CheerGemRenderer;

    static void Describe(TypeOf<AudienceCheerAnimator>& type);

    /// The emote's id is empty if there is none.
    void AnimateCheering(Object& audienceMember, AudienceSectionAnimated& audienceSectionAnimated, float cheerDuration,
                         int numBits, const std::string& username, const std::string& msgEmoteData);
    void StopCheering();

    void OnCreated() override;
    void OnFrame() override;

private:
    /// The parts for one size of cheer.
    struct Size
    {
        int LeastBits;
        Object* Particles;
        Object* EmoticonParticles;
        const std::shared_ptr<Material>& Background;
        const std::shared_ptr<Material>& Gem;
    };
    std::vector<Size> sizes() const;
    Size sizeOfCheer() const;
    void switchOffParticles();
    void showEmote(const std::shared_ptr<Sprite>& emote);

    Ref<AudienceSectionAnimated> _ownerSection;
    Ref<Object> _audienceMember;
    Vector3 _originalPosition, _originalRotation, _originalScale;
    double _timeToStopCheering = -1, _timeToDestroy = -1;
    int _numBits = 0;
    /// Counts cheers, so that pictures that were requested for an earlier one are ignored.
    int _cheer = 0;
    Ref<Animator> _animator;
};

} // namespace tarnwick
