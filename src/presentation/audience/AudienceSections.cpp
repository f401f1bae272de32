/*
 * Swaps a section of the stands between a static original and a pooled animated copy. The first
 * cheer hides the original and links the two both ways; later cheers in that section share the
 * copy. When the last animated member finishes, the copy returns to its pool and the original
 * shows again.
 */
#include "presentation/audience/AudienceSections.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/render/Shown.h"
#include "presentation/audience/AudienceManager.h"
#include "presentation/audience/AudienceRoot.h"

namespace tarnwick
{

// --- Static ---

AudienceSectionAnimated& AudienceSectionStatic::EnsureIsAnimatedVersion()
{
    if (_replacedByAnimatedRow)
        return *_replacedByAnimatedRow;
    Object& copy = *AudienceRoot::Instance()->AudienceAnimatedSectionPool.InstantiateNewObject();
    copy.SetPose(Position(), Rotation());
    copy.SetLocalScale(Self().LocalScale());
    Self().SetActive(false);
    _replacedByAnimatedRow = copy.Find<AudienceSectionAnimated>();
    // The copy needs this link back, since RetireIfStill uses it to show the original again.
    _replacedByAnimatedRow->SetStaticSectionReplaced(*this);
    return *_replacedByAnimatedRow;
}

bool AudienceSectionStatic::HasNonAnimatedMemberAvailable() const
{
    return !_replacedByAnimatedRow || _replacedByAnimatedRow->HasNonAnimatedMemberAvailable();
}

void AudienceSectionStatic::onAnimatedSectionDestroyed()
{
    _replacedByAnimatedRow = nullptr;
    Self().SetActive(true);
}

void AudienceRow::Describe(TypeOf<AudienceRow>& type) { type.Field("Sections", &AudienceRow::Sections); }

// --- Animated ---

void AudienceSectionAnimated::Describe(TypeOf<AudienceSectionAnimated>& type)
{
    type.Field("AudienceMembers", &AudienceSectionAnimated::AudienceMembers);
}

void AudienceSectionAnimated::OnCreated()
{
    // Places are stored by index before anyone is animated, so AudienceMembers must keep its order
    // and size afterwards.
    for (const Ref<Object>& member : AudienceMembers)
        _places.push_back(member->LocalPosition());
}

Object* AudienceSectionAnimated::AnimateAnyMember()
{
    constexpr float reach = 1.5f;
    std::vector<int> still;
    for (int i = 0; i < static_cast<int>(AudienceMembers.size()); ++i)
        if (std::ranges::find(_animatedIndexes, i) == _animatedIndexes.end())
            still.push_back(i);
    // Shuffling first and then taking the first member that gets a robot within reach makes the
    // choice random without trying anyone twice.
    Shown::Here().Chance.Shuffle(still);
    for (int index : still)
        if (Object& member = *AudienceMembers[static_cast<size_t>(index)];
            AudienceManager::Instance()->LetNearestFollow(member, reach))
        {
            _animatedIndexes.push_back(index);
            return &member;
        }
    return nullptr;
}

void AudienceSectionAnimated::OnAudienceAnimationFinished(Object& cheeringAudienceMember)
{
    // For an object that is not in the list, the index equals the list's size and at() below
    // throws.
    const auto index =
        std::ranges::find(AudienceMembers, Ref<Object>(cheeringAudienceMember)) - AudienceMembers.begin();
    AudienceManager::Instance()->ReleaseFollower(cheeringAudienceMember);
    cheeringAudienceMember.SetLocalPose(_places.at(static_cast<size_t>(index)), {});
    std::erase(_animatedIndexes, static_cast<int>(index));
    RetireIfStill();
}

void AudienceSectionAnimated::RetireIfStill()
{
    if (IsAnyoneAnimated())
        return;
    Find<PooledTemplateReference>()->DestroyOrReturnToPool();
    // Clearing the link keeps a pooled copy from holding on to a section it no longer replaces.
    if (AudienceSectionStatic* replaced = std::exchange(_staticSectionReplaced, nullptr))
        replaced->onAnimatedSectionDestroyed();
}

} // namespace tarnwick
