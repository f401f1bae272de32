#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// The personal details of a human. Each robot of the player carries the mind of one.
struct HumanFactSet
{
    std::string FirstName, LastName;
    /// The id of a translated text.
    std::string Occupation;
    bool GenderIsFemale = false;
    /// 0 if there is no human.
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
