/*
 * Seats each viewer's cheer somewhere in the stands. LetSomebodyCheer gathers the static sections
 * that still have a free member, draws one by weight, swaps it for its animated copy and hands a
 * member of that copy to a pooled cheer animator. If nobody in the drawn section can be moved, it
 * leaves the draw and another is tried until the list is empty.
 */
#include "presentation/audience/AudienceRoot.h"
#include "engine/render/Camera.h"
#include "engine/render/Shown.h"
#include "flow/LevelManager.h"
#include "presentation/audience/AudienceCheerAnimator.h"
#include "presentation/audience/AudienceSections.h"

namespace tarnwick
{

void AudienceRoot::Describe(TypeOf<AudienceRoot>& type)
{
    type.Field("AudienceAnimatedSectionPool", &AudienceRoot::AudienceAnimatedSectionPool);
    type.Field("AudienceCheerAnimatorPool", &AudienceRoot::AudienceCheerAnimatorPool);
    type.Field("CheerDuration", &AudienceRoot::CheerDuration);
    type.Field("MostCheersAtOnce", &AudienceRoot::MostCheersAtOnce);
}

void AudienceRoot::LetSomebodyCheer(int numBits, const std::string& username, const std::string& emoteID)
{
    // At the limit, or while the level hides the arena, the cheer is dropped and not queued.
    if (AudienceCheerAnimatorPool.GetNumActiveObjects() >= MostCheersAtOnce ||
        LevelManager::Instance()->IsCurrentLevelHidingTheArena())
        return;
    std::vector<AudienceSectionStatic*> sections;
    for (const AudienceRow* row : App::Current().World.All<AudienceRow>())
        for (AudienceSectionStatic* section : row->Sections)
            if (section->HasNonAnimatedMemberAvailable())
                sections.push_back(section);

    const Camera* eye = Camera::Main();
    const auto weigh = [eye](const AudienceSectionStatic* section)
    {
        // A seen section without a cheer weighs 50000, a seen one with a cheer 1000, and unseen
        // ones 50 or 1. A null camera makes all sections count as unseen.
        const bool isSeen = eye && eye->Sees(Bounds::Around(section->Position(), {2, 2, 2}));
        // Two signs next to each other would overlap.
        return (isSeen ? 1000 : 1) * (section->IsCurrentlyAnimated() ? 1 : 50);
    };
    while (!sections.empty())
    {
        const auto chosen = sections.begin() + Shown::Here().Chance.PickWeighted(sections, weigh);
        AudienceSectionAnimated& section = (*chosen)->EnsureIsAnimatedVersion();
        if (Object* member = section.AnimateAnyMember())
        {
            Object& cheer = *AudienceCheerAnimatorPool.InstantiateNewObject();
            cheer.SetPose(member->Position(), section.Rotation());
            return cheer.Find<AudienceCheerAnimator>()->AnimateCheering(*member, section, CheerDuration, numBits,
                                                                        username, emoteID);
        }
        // The static section is already hidden at this point, so an idle copy must be retired to
        // bring it back.
        section.RetireIfStill();
        sections.erase(chosen); // this part of the stands is empty in this level
    }
}

void AudienceRoot::StopCheering()
{
    for (const Object* cheer : AudienceCheerAnimatorPool.GetAllActiveObjects())
        cheer->Find<AudienceCheerAnimator>()->StopCheering();
}

} // namespace tarnwick
