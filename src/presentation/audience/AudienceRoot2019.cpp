/*
 * Holds the seat lines of the stadium and, if none were assigned, collects them from its own
 * children when it is created.
 */
#include "presentation/audience/AudienceRoot2019.h"

namespace tarnwick
{

void AudiencePlacementLine::Describe(TypeOf<AudiencePlacementLine>& type)
{
    type.Field("StartPos", &AudiencePlacementLine::StartPos);
    type.Field("EndPos", &AudiencePlacementLine::EndPos);
    type.Field("IsLower", &AudiencePlacementLine::IsLower);
    type.Field("IsMiddle", &AudiencePlacementLine::IsMiddle);
    type.Field("IsTop", &AudiencePlacementLine::IsTop);
}

void AudienceRoot2019::Describe(TypeOf<AudienceRoot2019>& type)
{
    type.Field("NormalPlacementLines", &AudienceRoot2019::NormalPlacementLines);
    type.Field("VipPlacementLines", &AudienceRoot2019::VipPlacementLines);
}

void AudienceRoot2019::OnCreated()
{
    // One filled list is enough to turn the search off. Lines found by it all count as normal
    // ones, and inactive lines are skipped.
    if (NormalPlacementLines.empty() && VipPlacementLines.empty())
        for (AudiencePlacementLine* line : Self().AllBelow<AudiencePlacementLine>(Look::ActiveOnly))
            NormalPlacementLines.emplace_back(line);
}

} // namespace tarnwick
