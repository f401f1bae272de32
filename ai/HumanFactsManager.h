#pragma once
#include "ai/HumanFactSet.h"
#include "core/foundation/Singleton.h"
#include "core/util/MinMaxRange.h"
#include "engine/base/Colour.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

/// The four columns of the sheet of humans. They need not be equally long.
struct HumanFactsCollection
{
    std::vector<std::string> FirstNamesM, FirstNamesF, LastNames, Occupations;
};

struct HumanFavouriteColor
{
    /// An id of the texts.
    std::string ColorName;
    Colour ColorValue = Colour::White();

    static void Describe(TypeOf<HumanFavouriteColor>& type);
};

/// In which a favourite colour is written, where it could not be read itself.
struct HumanFavouriteColorToTextColor
{
    std::string ColorName;
    Colour TextColor;

    static void Describe(TypeOf<HumanFavouriteColorToTextColor>& type);
};

/// How fast humans are gathered, until there are so many.
struct HumanHarvestRate
{
    float HumansPerSecond = 0;
    int TransitionRateAfter = 0;

    static void Describe(TypeOf<HumanHarvestRate>& type);
};

/// Invents the humans whose minds fight, and knows their favourite colours. Saves and other players name a colour by
/// its place in the list.
class HumanFactsManager : public Singleton<HumanFactsManager>
{
public:
    /// A text with a heading, and then four cells a line: a man's first name, a woman's, a last name, an occupation.
    std::string SpreadsheetPathUnderAssets;
    MinMaxRange AgeRange;
    std::vector<HumanFavouriteColor> FavouriteColors;
    std::vector<HumanFavouriteColorToTextColor> ColorsToTextColors;

    static void Describe(TypeOf<HumanFactsManager>& type);
    void Initialize() { _humanFactsCollection = ParseSpreadSheet(); }
    /// Throws when it is missing, or a line is too short.
    HumanFactsCollection ParseSpreadSheet() const;

    HumanFactSet GetRandomFactSet() const;
    /// The present run gets another human.
    void GenerateNewHumanFacts();
    /// Of the present run; may be none.
    const HumanFactSet* GetCurrentHumanFacts() const;

    /// The first, and an error, where there is no such place.
    const HumanFavouriteColor& GetFavColor(int favouriteColorIndex) const;
    Colour GetFavColorValue(int index) const { return GetFavColor(index).ColorValue; }
    Colour GetCurrentColorValue() const;
    int GetRandomColorIndex() const;
    Colour GetRandomColorValue() const { return GetFavColorValue(GetRandomColorIndex()); }
    Colour GetTextColorForColor(const HumanFavouriteColor& colorToConvert) const;
    /// The present human takes the next colour of the list, and so does the player's robot.
    void ChangeToRandomFavColor();
    /// For the editor: "Default" is 0, and each colour one more than its place.
    const std::vector<DropdownOptionData>& GetColorDropdownOptions();

private:
    HumanFactsCollection _humanFactsCollection;
    std::vector<DropdownOptionData> _levelEditorColorDropdown;
};

} // namespace tarnwick
