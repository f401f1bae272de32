#pragma once
#include "ai/HumanFactSet.h"
#include "core/foundation/Singleton.h"
#include "core/util/MinMaxRange.h"
#include "engine/base/Colour.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

/// The four columns of the spreadsheet of humans. They may have different lengths.
struct HumanFactsCollection
{
    std::vector<std::string> FirstNamesM, FirstNamesF, LastNames, Occupations;
};

struct HumanFavouriteColor
{
    /// The id of a translated text.
    std::string ColorName;
    Colour ColorValue = Colour::White();

    static void Describe(TypeOf<HumanFavouriteColor>& type);
};

/// The text colour for a favourite colour that would be hard to read as text.
struct HumanFavouriteColorToTextColor
{
    std::string ColorName;
    Colour TextColor;

    static void Describe(TypeOf<HumanFavouriteColorToTextColor>& type);
};

/// The rate at which humans are harvested, until TransitionRateAfter humans have been harvested.
struct HumanHarvestRate
{
    float HumansPerSecond = 0;
    int TransitionRateAfter = 0;

    static void Describe(TypeOf<HumanHarvestRate>& type);
};

/// Invents the humans whose minds fight, and holds the list of favourite colours. Saves and other players refer to a
/// colour by its index in the list.
class HumanFactsManager : public Singleton<HumanFactsManager>
{
public:
    /// A text with a heading, followed by lines of four cells: a man's first name, a woman's first name, a last name
    /// and an occupation.
    std::string SpreadsheetPathUnderAssets;
    MinMaxRange AgeRange;
    std::vector<HumanFavouriteColor> FavouriteColors;
    std::vector<HumanFavouriteColorToTextColor> ColorsToTextColors;

    static void Describe(TypeOf<HumanFactsManager>& type);
    void Initialize() { _humanFactsCollection = ParseSpreadSheet(); }
    /// Throws if the text is missing or a line has too few cells.
    HumanFactsCollection ParseSpreadSheet() const;

    HumanFactSet GetRandomFactSet() const;
    /// Replaces the human of the current run.
    void GenerateNewHumanFacts();
    /// The human of the current run. May be null.
    const HumanFactSet* GetCurrentHumanFacts() const;

    /// If the index is invalid, logs an error and returns the first colour.
    const HumanFavouriteColor& GetFavColor(int favouriteColorIndex) const;
    Colour GetFavColorValue(int index) const { return GetFavColor(index).ColorValue; }
    Colour GetCurrentColorValue() const;
    int GetRandomColorIndex() const;
    Colour GetRandomColorValue() const { return GetFavColorValue(GetRandomColorIndex()); }
    Colour GetTextColorForColor(const HumanFavouriteColor& colorToConvert) const;
    /// Gives the current human and the player's robot the next colour in the list.
    void ChangeToRandomFavColor();
    /// For the editor. "Default" has the value 0, and each colour its index plus 1.
    const std::vector<DropdownOptionData>& GetColorDropdownOptions();

private:
    HumanFactsCollection _humanFactsCollection;
    std::vector<DropdownOptionData> _levelEditorColorDropdown;
};

} // namespace tarnwick
