#include "ai/HumanFactsManager.h"
#include "ai/HumanFactsUI.h"
#include "core/localization/LocalizationManager.h"
#include "engine/ui/Label.h"
#include "flow/records/GameDataManager.h"
#include "tests/ai/SparringTest.h"

namespace tarnwick
{

namespace
{
class HumansTest : public SparringTest
{
protected:
    HumanFactsManager& humans = *HumanFactsManager::Instance();
    LocalizationManager& texts = *LocalizationManager::Instance();
};

TEST_F(HumansTest, ColumnsOfTheSheetAreListsOfTheirOwnAndAFaultyOneIsRefused)
{
    using Words = std::vector<std::string>;
    humans.SpreadsheetPathUnderAssets = "humans/OnlyAda";
    const HumanFactsCollection sheet = humans.ParseSpreadSheet();
    EXPECT_EQ((std::array{sheet.FirstNamesM, sheet.FirstNamesF, sheet.LastNames, sheet.Occupations}),
              (std::array{Words{"Ada"}, Words{"Ada"}, Words{"Byron"}, Words{"Smith"}}));
    for (const char* faulty : {"humans/Nobody", "localization/Texts-en"})
    {
        humans.SpreadsheetPathUnderAssets = faulty;
        EXPECT_THROW(humans.ParseSpreadSheet(), std::logic_error) << faulty;
    }
}

TEST_F(HumansTest, EveryOccupationAndColourHasItsWords)
{
    for (const std::string& occupation : humans.ParseSpreadSheet().Occupations)
        EXPECT_TRUE(texts.HasTranslatedString(occupation) && texts.HasTranslatedString("FEMALE_" + occupation))
            << occupation;
    for (const HumanFavouriteColor& colour : humans.FavouriteColors)
        EXPECT_TRUE(texts.HasTranslatedString(colour.ColorName)) << colour.ColorName;
}

TEST_F(HumansTest, ColoursGoRoundAndAnUnknownOneIsTheFirst)
{
    const int count = static_cast<int>(humans.FavouriteColors.size());
    GameDataManager::Instance()->GetHumanFacts().FavouriteColorIndex = count - 1;
    humans.ChangeToRandomFavColor();
    EXPECT_EQ(humans.GetCurrentHumanFacts()->FavouriteColorIndex, 0);
    EXPECT_EQ(humans.GetColorDropdownOptions().at(2).Text, humans.GetFavColor(1).ColorName);
    EXPECT_EQ(humans.GetFavColorValue(count), humans.GetFavColorValue(0));
    ASSERT_EQ(ring.Errors.size(), 1u);
    EXPECT_TRUE(std::exchange(ring.Errors, {})[0].starts_with("Unsupported color: "));
}

TEST_F(HumansTest, TheCardFollowsHumanAndLanguageAndThenRests)
{
    Object& root = ring.World.Instantiate(*ring.Resources.Template("humans/FactsCard"));
    const HumanFactsUI& card = *root.FindBelow<HumanFactsUI>();
    ring.RunFor(0.6);
    EXPECT_FALSE(root.IsActive());
    GameDataManager::Instance()->SetHumanFacts({"Edith", "Nibbs", "Beekeeper", true, 61, 1});
    EXPECT_TRUE(root.IsActive());
    texts.SetCurrentLanguage("de");
    EXPECT_EQ(card.NameLabel->Text + ", " + card.OccupationLabel->Text + ", " + card.AgeLabel->Text + ", " +
                  card.FavColorLabel->Text,
              "Edith Nibbs, Imkerin, 61, Blau");
    ring.RunFor(0.6);
    EXPECT_FALSE(root.IsActive());
}
} // namespace

} // namespace tarnwick
