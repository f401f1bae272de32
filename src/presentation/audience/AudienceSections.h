#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class AudienceSectionAnimated;

/// A section of a row in which nobody is cheering. While somebody there cheers, an animated copy replaces it.
class AudienceSectionStatic : public Component
{
public:
    /// Creates the animated copy, unless it exists already.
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

/// The same section while somebody there cheers. Each member moves the audience robot that sits next to it: that robot
/// takes the member's pose, but is still drawn with all others and looks like them.
class AudienceSectionAnimated : public Component
{
public:
    std::vector<Ref<Object>> AudienceMembers;

    static void Describe(TypeOf<AudienceSectionAnimated>& type);

    void SetStaticSectionReplaced(AudienceSectionStatic& sectionReplaced) { _staticSectionReplaced = sectionReplaced; }
    bool IsAnyoneAnimated() const { return !_animatedIndexes.empty(); }
    bool CanCheer() const { return _animatedIndexes.size() < AudienceMembers.size(); }
    bool HasNonAnimatedMemberAvailable() const { return CanCheer(); }
    /// Picks a random member that is not in use, and moves it to the seat of its robot. Null if nobody sits there.
    Object* AnimateAnyMember();
    void OnAudienceAnimationFinished(Object& cheeringAudienceMember);
    /// If nobody is animated, removes this copy and brings the original section back.
    void RetireIfStill();

    void OnCreated() override;

private:
    std::vector<int> _animatedIndexes;
    /// Position of each member while it is not in use.
    std::vector<Vector3> _places;
    Ref<AudienceSectionStatic> _staticSectionReplaced;
};

} // namespace tarnwick
