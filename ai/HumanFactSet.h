#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// Who a human is, or was: the player's robots carry the mind of one.
struct HumanFactSet
{
    std::string FirstName, LastName;
    /// An id of the texts.
    std::string Occupation;
    bool GenderIsFemale = false;
    /// 0: there is no such human.
    int Age = 0;
    int FavouriteColorIndex = 0;

    std::string GetFullName() const { return FirstName + " " + LastName; }
    bool operator==(const HumanFactSet&) const = default;
    static void Describe(TypeOf<HumanFactSet>& type)
    {
        type.Field("FirstName", &HumanFactSet::FirstName);
        type.Field("LastName", &HumanFactSet::LastName);
        type.Field("Occupation", &HumanFactSet::Occupation);
        type.Field("GenderIsFemale", &HumanFactSet::GenderIsFemale);
        type.Field("Age", &HumanFactSet::Age);
        type.Field("FavouriteColorIndex", &HumanFactSet::FavouriteColorIndex);
    }
};

} // namespace tarnwick
