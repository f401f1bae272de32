#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// A straight row of seats in the stands. Who sits there faces the way in which the line's own -z points.
class AudiencePlacementLine : public Component
{
public:
    /// Its two ends.
    Ref<Object> StartPos, EndPos;
    /// The tier of the stands.
    bool IsLower = false, IsMiddle = false, IsTop = false;

    static void Describe(TypeOf<AudiencePlacementLine>& type);
};

/// Holds all rows of the stadium.
class AudienceRoot2019 : public Component
{
public:
    /// When none are named, all that lie below this object.
    std::vector<Ref<AudiencePlacementLine>> NormalPlacementLines, VipPlacementLines;

    static void Describe(TypeOf<AudienceRoot2019>& type);
    void OnCreated() override;
};

} // namespace tarnwick
