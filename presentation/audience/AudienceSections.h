#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class AudienceSectionAnimated;

/// A stretch of a row in which nobody does more than his neighbours. While somebody cheers there, an animated copy
/// stands in its place.
class AudienceSectionStatic : public Component
{
public:
    /// Takes its place, unless it has already.
    AudienceSectionAnimated& EnsureIsAnimatedVersion();
    bool IsCurrentlyAnimated() const { return _replacedByAnimatedRow; }
    bool HasNonAnimatedMemberAvailable() const;
    void onAnimatedSectionDestroyed();

private:
    Ref<AudienceSectionAnimated> _replacedByAnimatedRow;
};

/// One row of the stands.
class AudienceRow : public Component
{
public:
    std::vector<Ref<AudienceSectionStatic>> Sections;

    static void Describe(TypeOf<AudienceRow>& type);
};

/// The same stretch while somebody there cheers. Each member stands for whoever of the crowd sits next to it, and lends
/// him its pose: so he is drawn with all the others, and looks like them.
class AudienceSectionAnimated : public Component
{
public:
    std::vector<Ref<Object>> AudienceMembers;

    static void Describe(TypeOf<AudienceSectionAnimated>& type);

    void SetStaticSectionReplaced(AudienceSectionStatic& sectionReplaced) { _staticSectionReplaced = sectionReplaced; }
    bool IsAnyoneAnimated() const { return !_animatedIndexes.empty(); }
    bool CanCheer() const { return _animatedIndexes.size() < AudienceMembers.size(); }
    bool HasNonAnimatedMemberAvailable() const { return CanCheer(); }
    /// Any that is still, from now on in the place of his seat. None when nobody sits there.
    Object* AnimateAnyMember();
    void OnAudienceAnimationFinished(Object& cheeringAudienceMember);
    /// Unless somebody is animated, the crowd gets its place back.
    void RetireIfStill();

    void OnCreated() override;

private:
    std::vector<int> _animatedIndexes;
    /// Where each member is while nobody needs it.
    std::vector<Vector3> _places;
    Ref<AudienceSectionStatic> _staticSectionReplaced;
};

} // namespace tarnwick
