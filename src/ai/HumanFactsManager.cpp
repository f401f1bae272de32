/*
 * Turns a tab-separated text into four word lists, draws random humans from them and looks up
 * favourite colours by index. Initialize has to run before GetRandomFactSet, which throws while a
 * list it draws from is empty. The current human is not kept here: the methods read and change the
 * record that GameDataManager holds.
 */
#include "ai/HumanFactsManager.h"
#include "ai/CharacterTracker.h"
#include "engine/base/Text.h"
#include "engine/render/Texture.h"
#include "engine/ui/Sprite.h"
#include "flow/records/GameDataManager.h"
#include "robot/character/Character.h"
#include "voxel/ReplaceVoxelColorsInChildren.h"

namespace tarnwick
{

namespace
{
// Puts the whole word in small letters, then looks for the capital of the first one by stepping
// back a few fixed distances. A candidate counts only if its small letter is the one started from;
// without a match the letter stays small.
std::string capitalised(const std::string& word)
{
    std::u32string letters = ToCodePoints(LowerCase(word));
    // The code point of a capital letter is slightly lower than that of its small letter.
    const std::string small = FromCodePoints(letters.substr(0, 1));
    // For "anna", 97 - 32 gives 65, which is "A". Testing letters[0] > distance rules out results
    // where the unsigned subtraction has wrapped around.
    for (const char32_t distance : {32, 1, 80, 48})
        if (const char32_t capital = letters[0] - distance;
            letters[0] > distance && LowerCase(FromCodePoints({&capital, 1})) == small)
        {
            letters[0] = capital;
            break;
        }
    return FromCodePoints(letters);
}

// Returns a reference into the column, so a caller must copy the string if it is to outlive the
// list.
const std::string& anyOfColumn(const std::vector<std::string>& column)
{
    if (column.empty())
        throw std::logic_error("A column of the sheet of humans is empty.");
    return Chance().Pick(column);
}

std::shared_ptr<Sprite> swatchOf(const Colour& colour)
{
    constexpr int side = 32;
    const std::vector<Colour32> pixels(side * side, colour.Bytes());
    return Sprite::Of(Texture::Make(side, side, pixels.data()));
}
} // namespace

void HumanFavouriteColor::Describe(TypeOf<HumanFavouriteColor>& type)
{
    type.Field("ColorName", &HumanFavouriteColor::ColorName);
    type.Field("ColorValue", &HumanFavouriteColor::ColorValue);
}

void HumanFavouriteColorToTextColor::Describe(TypeOf<HumanFavouriteColorToTextColor>& type)
{
    type.Field("ColorName", &HumanFavouriteColorToTextColor::ColorName);
    type.Field("TextColor", &HumanFavouriteColorToTextColor::TextColor);
}

void HumanHarvestRate::Describe(TypeOf<HumanHarvestRate>& type)
{
    type.Field("HumansPerSecond", &HumanHarvestRate::HumansPerSecond);
    type.Field("TransitionRateAfter", &HumanHarvestRate::TransitionRateAfter);
}

void HumanFactsManager::Describe(TypeOf<HumanFactsManager>& type)
{
    type.Field("SpreadsheetPathUnderAssets", &HumanFactsManager::SpreadsheetPathUnderAssets);
    type.Field("AgeRange", &HumanFactsManager::AgeRange);
    type.Field("FavouriteColors", &HumanFactsManager::FavouriteColors);
    type.Field("ColorsToTextColors", &HumanFactsManager::ColorsToTextColors);
}

// --- Humans ---

HumanFactsCollection HumanFactsManager::ParseSpreadSheet() const
{
    const std::optional<std::string> sheet = App::Current().Resources.Text(SpreadsheetPathUnderAssets);
    if (!sheet)
        throw std::logic_error("The sheet of humans is missing: " + SpreadsheetPathUnderAssets);
    HumanFactsCollection facts;
    // The order of these pointers must match the order of the cells in a line.
    const std::array columns{&facts.FirstNamesM, &facts.FirstNamesF, &facts.LastNames, &facts.Occupations};
    // A line end of "\r\n" becomes two line breaks; a blank line between them is skipped below.
    const std::vector<std::string> lines = Split(Replace(*sheet, "\r", "\n"), '\n');
    for (size_t line = 1; line < lines.size(); ++line)
    {
        if (Trim(lines[line]).empty())
            continue;
        const std::vector<std::string> cells = Split(lines[line], '\t');
        if (cells.size() < columns.size())
            throw std::logic_error("A line of the sheet of humans has too few cells: " + lines[line]);
        // Blank cells are dropped, so entries with the same index in two lists need not come from
        // the same line. Cells after the fourth are ignored.
        for (size_t column = 0; column < columns.size(); ++column)
            if (const std::string cell = Trim(cells[column]); !cell.empty())
                columns[column]->push_back(capitalised(cell));
    }
    return facts;
}

HumanFactSet HumanFactsManager::GetRandomFactSet() const
{
    const HumanFactsCollection& sheet = _humanFactsCollection;
    HumanFactSet human;
    // Drawn before the name, because it selects the list of first names.
    human.GenderIsFemale = Chance().Int(0, 2) == 0;
    human.FirstName = anyOfColumn(human.GenderIsFemale ? sheet.FirstNamesF : sheet.FirstNamesM);
    human.LastName = anyOfColumn(sheet.LastNames);
    // The fraction is cut off, so 30.9 becomes 30. An age of 0 would count as no human in
    // GetCurrentHumanFacts, so AgeRange has to stay at 1 or above.
    human.Age = CutToInt(AgeRange.GetRandomValue());
    human.FavouriteColorIndex = GetRandomColorIndex();
    human.Occupation = anyOfColumn(sheet.Occupations);
    return human;
}

void HumanFactsManager::GenerateNewHumanFacts() { GameDataManager::Instance()->SetHumanFacts(GetRandomFactSet()); }

const HumanFactSet* HumanFactsManager::GetCurrentHumanFacts() const
{
    // The result points into the stored record, so later changes to that record show through it.
    const HumanFactSet& human = GameDataManager::Instance()->GetHumanFacts();
    return human.Age > 0 ? &human : nullptr;
}

// --- Colours ---

const HumanFavouriteColor& HumanFactsManager::GetFavColor(int favouriteColorIndex) const
{
    if (favouriteColorIndex >= 0 && favouriteColorIndex < std::ssize(FavouriteColors))
        return FavouriteColors[static_cast<size_t>(favouriteColorIndex)];
    TheLog().Error("Unsupported color: " + ToText(favouriteColorIndex));
    // With an empty list, at(0) throws instead of returning a colour.
    return FavouriteColors.at(0);
}

Colour HumanFactsManager::GetCurrentColorValue() const
{
    return GetFavColorValue(GameDataManager::Instance()->GetHumanFacts().FavouriteColorIndex);
}

// Counts on Int to leave out its upper bound: with five colours, an index of 5 would end in the
// error branch of GetFavColor.
int HumanFactsManager::GetRandomColorIndex() const { return Chance().Int(0, static_cast<int>(FavouriteColors.size())); }

Colour HumanFactsManager::GetTextColorForColor(const HumanFavouriteColor& colorToConvert) const
{
    const auto found =
        std::ranges::find(ColorsToTextColors, colorToConvert.ColorName, &HumanFavouriteColorToTextColor::ColorName);
    return found == ColorsToTextColors.end() ? colorToConvert.ColorValue : found->TextColor;
}

void HumanFactsManager::ChangeToRandomFavColor()
{
    // The old colour must be read before the index changes, as it tells which voxels to recolour.
    const Colour before = GetCurrentColorValue();
    int& index = GameDataManager::Instance()->GetHumanFacts().FavouriteColorIndex;
    // With three colours the index goes 0, 1, 2 and back to 0. An invalid index also becomes 0.
    index = index >= 0 && index < std::ssize(FavouriteColors) - 1 ? index + 1 : 0;
    const ColorPair change[] = {{before.Bytes(), GetCurrentColorValue().Bytes()}};
    if (const Character* player = CharacterTracker::Instance()->GetPlayer())
        ReplaceVoxelColorsInChildren::ReplaceColorsStatic(player->Self(), change);
}

const std::vector<DropdownOptionData>& HumanFactsManager::GetColorDropdownOptions()
{
    std::vector<DropdownOptionData>& options = _levelEditorColorDropdown;
    // The list is built once, so later changes to FavouriteColors do not appear in it.
    if (!options.empty())
        return options;
    options.push_back({.Text = "Default", .IntValue = 0});
    for (const HumanFavouriteColor& colour : FavouriteColors)
    {
        // The size is read before the entry is added. "Default" already takes place 0, so
        // FavouriteColors[0] gets the value 1.
        options.push_back({.Text = colour.ColorName, .IntValue = static_cast<int>(options.size())});
        options.back().Picture = swatchOf(colour.ColorValue);
    }
    return options;
}

} // namespace tarnwick
