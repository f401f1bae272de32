#include "combat/effects/DamageSourceType.h"
#include "core/CoreTypes.h"
#include "core/localization/LocalizedStrings.h"
#include "core/localization/StringTable.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "engine/app/TestApp.h"
#include "engine/base/Text.h"
#include "engine/input/ControlMapper.h"
#include "engine/ui/TextLayout.h"
#include "match/EmoteManager.h"
#include "net/schema/GameMode.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
/// The game's own texts.
struct TextsTest : testing::Test
{
    TestApp App;
    LocalizationManager* Languages = nullptr;
    std::map<std::string, std::map<std::string, std::string>> Tables;

    void SetUp() override
    {
        AddCoreTypes(App.Types);
        Languages = App.World.Instantiate(*App.Resources.Template("localization/LocalizationManager"))
                        .Find<LocalizationManager>();
        for (const LanguageDefinition& language : Languages->SupportedLanguages)
            Tables[language.LanguageCode] = ReadStringTable(
                App.Resources.Text(Languages->PathUnderResourcesToUISpreadsheet + "-" + language.LanguageCode)
                    .value_or(""));
    }
    std::map<std::string, std::string> controlsOf(const LanguageDefinition& language)
    {
        const std::string& file = language.InputMapperLanguageFile;
        return ReadLabels(file.empty() ? "" : App.Resources.Text(file).value());
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
};

std::set<std::string> placeholdersIn(const std::string& text)
{
    std::set<std::string> found;
    for (size_t i = 0; i + 2 < text.size(); ++i)
        if (text[i] == '{' && text[i + 2] == '}')
            found.insert(text.substr(i, 3));
    return found;
}

bool hasLetter(const Font& font, char32_t letter)
{
    const Font::Letter &shown = font.Find(letter), &unknown = font.Find(Font::Unknown);
    return shown.Glyph != unknown.Glyph || shown.File != unknown.File;
}
} // namespace

TEST_F(TextsTest, EveryLanguageHasEveryText)
{
    EXPECT_GE(Tables.size(), 3u);
    const auto& english = Tables.at("en");
    EXPECT_GT(english.size(), 250u);
    for (const auto& [code, table] : Tables)
    {
        for (const auto& [id, text] : english)
        {
            auto translated = table.find(id);
            ASSERT_TRUE(translated != table.end() && !translated->second.empty()) << code << " lacks '" << id << "'";
            EXPECT_EQ(placeholdersIn(translated->second), placeholdersIn(text)) << code << ": " << id;
        }
        for (const auto& [id, text] : table)
            EXPECT_TRUE(english.contains(id)) << "only " << code << " has '" << id << "'";
    }
}

TEST_F(TextsTest, NoneIsThereTwice)
{
    for (const LanguageDefinition& language : Languages->SupportedLanguages)
    {
        std::set<std::string> seen;
        const std::string file = Languages->PathUnderResourcesToUISpreadsheet + "-" + language.LanguageCode;
        for (const std::string& line : Split(App.Resources.Text(file).value(), '\n'))
        {
            const size_t end = line.find('\t');
            EXPECT_TRUE(end == std::string::npos || seen.insert(KeyOfString(line.substr(0, end))).second) << line;
        }
    }
}

TEST_F(TextsTest, EveryTextThatCodeShowsIsThere)
{
    Object& managers = App.World.Create("Managers");
    managers.Add<DataRepository>();
    managers.Add<EmoteManager>();
    managers.Add<SettingsManager>().Initialize();
    Languages->Initialize();
    using T = LocalizedStrings;
    for (auto read : {&T::INVITE_TO_GAME,
                      &T::INVITE,
                      &T::COPY,
                      &T::SENT,
                      &T::COPIED,
                      &T::ACHIEVEMENTS,
                      &T::ACHIEVEMENTS_BUTTON,
                      &T::ERROR,
                      &T::FULL,
                      &T::CONNECTING,
                      &T::INVITE_FAILED,
                      &T::NOT_FOUND,
                      &T::CONNECTING_TO_GAME,
                      &T::JOINING_INVITED_GAME,
                      &T::AUTHENTICATING_USER,
                      &T::BANNED_MESSAGE_CONSOLES,
                      &T::USER_NOT_LOGGED_IN,
                      &T::PLAYER_IN_GAME_PRESENCE_STATUS,
                      &T::REPORT_USERNAME,
                      &T::MATCH_ERROR,
                      &T::MATCH_ERROR_FULL,
                      &T::MATCH_ERROR_INVALID_MODE,
                      &T::MATCH_ERROR_NOT_FOUND,
                      &T::MATCH_ERROR_TIMEOUT,
                      &T::MATCH_ERROR_PING_REGIONS,
                      &T::MATCH_ERROR_NEW_SERVER_STARTING,
                      &T::MATCH_ERROR_REGIONS_REQUEST,
                      &T::MATCH_ERROR_GAMES_FULL,
                      &T::MATCH_ERROR_MATCHMAKING,
                      &T::BLOCKED_FROM_MULTIPLAYER_GAME,
                      &T::BLOCK_LIST_ERROR,
                      &T::BLOCK_LIST_ERROR_DESCRIPTION,
                      &T::UNABLE_TO_ACCESS_FEATURE,
                      &T::CONNECTION_ERROR_NO_CONNECTION,
                      &T::CONNECTION_ERROR_NO_SLOTS_AVAILABLE,
                      &T::SYSTEM_DEFAULT_LANGUAGE,
                      &T::PS4_PLUS_SUBSCRIPTION_REQUIERED_MULTIPLAYER,
                      &T::PS4_SIGN_IN_TO_NETWORK,
                      &T::PS4_RECENTLY_MET_MESSAGE,
                      &T::PS4_ROOM_STATUS,
                      &T::PS4_ACHIEVEMENTS,
                      &T::PS4_ACHIEVEMENTS_BUTTON,
                      &T::SWITCH_USER_ID_INVALID,
                      &T::SWITCH_NSA_INVALID,
                      &T::SWITCH_TOKEN_CACHE_INVALID,
                      &T::SWITCH_NETWORK_COMMUNICATION_ERROR,
                      &T::SWITCH_USER_ACCOUNT_ERROR,
                      &T::SWITCH_LINK_TO_NINTENDO_ACCOUNT,
                      &T::SWITCH_NINTENDO_ONLINE_REQUIRED,
                      &T::SWITCH_NINTENDO_ONLINE_VERIFICATION_FAILED,
                      &T::XBOX_USER_SIGN_IN,
                      &T::XBOX_USER_SIGN_IN_DESCRIPTION,
                      &T::XBOX_NO_USER_SIGNED_IN,
                      &T::XBOX_NO_USER_SIGNED_IN_DESCRIPTION,
                      &T::XBOXCHAT_MUTE,
                      &T::XBOXCHAT_UNMUTE,
                      &T::CONECTION_TIMEOUT,
                      &T::MATCH_ERROR_NO_REGIONS,
                      &T::MATCH_ERROR_INCOMPATIBLE_VERSON,
                      &T::CONTROLLER_RECONNECTED,
                      &T::CONTROLLER_RECONNECTED_DESCRIPTION,
                      &T::CONTROLLER_DISCONNECTED,
                      &T::CONTROLLER_DISCONNECTED_DESCRIPTION,
                      &T::CONNECTION_PROBLEM,
                      &T::CONSOLE_INCOMPATIVLE_GAME_VERSION})
        EXPECT_FALSE(read().starts_with("[nl: ")) << read();
    std::vector<std::string> ids{T::ID_INVALID_SERVER_IP};
    for (const EnumEntry& source : EnumEntries<DamageSourceType>())
        ids.push_back("killFeed" + std::string(source.Name));
    for (const EnumEntry& mode : EnumEntries<GameMode>())
        ids.push_back("gameMode_" + std::string(mode.Name));
    for (const std::string& id : ids)
        EXPECT_TRUE(Languages->HasTranslatedString(id)) << id;
    EXPECT_EQ(Languages->GetMonthPlusDay({2021, 3, 9}), "Mar 9");
}

TEST_F(TextsTest, WhateverCanBeMappedHasANameInEveryLanguage)
{
    const ControlMapper& mapper = App.World.Create("Mapper").Add<ControlMapper>();
    ASSERT_FALSE(mapper.Rows().empty());
    for (const LanguageDefinition& language : Languages->SupportedLanguages)
        for (const ControlMapper::Row& row : mapper.Rows())
            EXPECT_TRUE(controlsOf(language).contains(row.Name))
                << language.LanguageCode << " lacks '" << row.Name << "'";
}

TEST_F(TextsTest, TheFontsHaveAllLetters)
{
    for (const LanguageDefinition& language : Languages->SupportedLanguages)
        for (const char* name : {"ui/fonts/Text", "ui/fonts/Heading"})
        {
            const Font& font = *App.Resources.Load<Font>(name);
            for (const auto& table : {Tables.at(language.LanguageCode), controlsOf(language)})
                for (const auto& [id, text] : table)
                    for (char32_t letter : ToCodePoints(text))
                        EXPECT_TRUE(letter == '\n' || hasLetter(font, letter)) << name << " lacks a letter of " << text;
            // Players may have other names, and joined emoji.
            EXPECT_TRUE(font.Find(U'ส').Glyph != 0 && !hasLetter(font, U'ส')) << name << " shows nothing instead";
            for (char32_t joint : {U'\u200D', U'\uFE0F', U'\U000E0067'})
                EXPECT_TRUE(font.Find(joint).Glyph == 0 && font.Find(joint).Advance == 0) << name;
        }
}

} // namespace tarnwick
