#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// A straight row of seats in the stands. The audience in it faces the direction of the line's own negative z axis.
class AudiencePlacementLine : public Component
{
public:
    /// Its two ends.
    Ref<Object> StartPos, EndPos;
    /// The level of the stands.
    bool IsLower = false, IsMiddle = false, IsTop = false;

    static void Describe(TypeOf<AudiencePlacementLine>& type);
};

/// Contains all rows of the stadium.
class AudienceRoot2019 : public Component
{
public:
    /// If empty, all lines below this object are used.
    std::vector<Ref<AudiencePlacementLine>> NormalPlacementLines, VipPlacementLines;

    static void Describe(TypeOf<AudienceRoot2019>& type);
    void OnCreated() override;
};

} // namespace tarnwick
