/*
 * Turns text ids into words of the chosen language and answers what that language needs in fonts,
 * outlines and flags. SettingsManager holds the chosen code; load finds its definition in
 * SupportedLanguages, then fills the dictionary, the cached font and scale, and the control
 * mapper's labels. Initialize does this first, and SetCurrentLanguage repeats it before it tells
 * the listeners. Functions that cannot do without a definition go through current, which falls
 * back to the language loaded last when the stored code is not supported.
 */
#include "core/localization/LocalizationManager.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedDropdown.h"
#include "core/localization/LocalizedTextField.h"
#include "core/localization/SpokenLines.h"
#include "core/localization/StringTable.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/input/ControlMapper.h"

namespace tarnwick
{

namespace
{
// Names the stored code, not the loaded one, so the message shows which setting had no match in
// SupportedLanguages.
std::runtime_error notSpoken()
{
    return std::runtime_error("the game has no language '" + SettingsManager::Instance()->GetCurrentLanguageID() + "'");
}
} // namespace

void LocalizationManager::Describe(TypeOf<LocalizationManager>& type)
{
    type.Field("SupportedLanguages", &LocalizationManager::SupportedLanguages);
    type.Field("PathUnderResourcesToUISpreadsheet", &LocalizationManager::PathUnderResourcesToUISpreadsheet);
}

void LocalizationManager::Initialize()
{
    load();
    // These patterns are also the ids that GetMonthPlusDay looks up. Their order gives the month,
    // so January must stay at index 0.
    _monthPlusDayFormats = {"Jan {0}", "Feb {0}", "Mar {0}", "Apr {0}", "May {0}", "Jun {0}",
                            "Jul {0}", "Aug {0}", "Sep {0}", "Oct {0}", "Nov {0}", "Dec {0}"};
}

void LocalizationManager::load()
{
    try
    {
        // This check comes before any member changes, so an unsupported code leaves the old
        // dictionary, font and scale in use.
        if (!GetCurrentLanguage())
            throw notSpoken();
        const LanguageDefinition& language = current();
        _loadedLanguageCode = language.LanguageCode;
        _overrideFontForCurrentLanguage = language.UIFont;
        _overrideFontScaleForCurrentLanguage = language.UIFontScale;
        // From here on IsInitialized is true, even if the table below is not found. Lookups then
        // return the marker with the id instead of an empty text.
        _translatedStringsDictionary.emplace();
        Resources& resources = App::Current().Resources;
        std::string name = PathUnderResourcesToUISpreadsheet + "-" + language.LanguageCode;
        if (auto text = resources.Text(name))
            _translatedStringsDictionary = ReadStringTable(*text);
        else
            TheLog().Warning("There is no table of texts '" + name + "'");

        const std::string& labels = language.InputMapperLanguageFile;
        // A language without a labels file, or with one that is not found, passes empty text to
        // ReadLabels. The mapper's labels are thus replaced on every load and do not linger from
        // the previous language.
        if (ControlMapper* mapper = App::Current().World.First<ControlMapper>(Look::Everywhere))
            mapper->Labels = ReadLabels(labels.empty() ? "" : resources.Text(labels).value_or(""));
    }
    catch (const std::exception& error)
    {
        // Logged here for the details and thrown again below, so that SetCurrentLanguage stops
        // before it dispatches the event. The null check in the message tells an unsupported code
        // from a failure while reading.
        if (ErrorManager* errors = ErrorManager::Instance())
            errors->LogExceptionWithoutPausingGame(
                error, "Current language: " + SettingsManager::Instance()->GetCurrentLanguageID() +
                           " GetCurrentLanguage() is null? " + (GetCurrentLanguage() ? "False" : "True"));
        throw;
    }
}

std::string LocalizationManager::GetTranslatedString(const std::string& stringID,
                                                     int maxCharactersBeforeJapaneseLineBreak) const
{
    if (stringID.empty() || !IsInitialized())
        return {};
    const std::string key = KeyOfString(stringID);
    auto found = _translatedStringsDictionary->find(key);
    // A text of nothing but white space counts as missing too, so a blank entry in the table shows
    // up on screen as its id.
    if (found == _translatedStringsDictionary->end() || Trim(found->second).empty())
        return "[nl: " + key + "]";
    if (maxCharactersBeforeJapaneseLineBreak != -1 && GetCurrentLanguageCode() == "ja")
        return BreakJapaneseLines(found->second, maxCharactersBeforeJapaneseLineBreak);
    return found->second;
}

std::string LocalizationManager::GetTranslatedString(const std::string& stringID, const Label& targetTextField) const
{
    // The limit belongs to the component on the label's own object. A label without one gets -1,
    // which means no breaks.
    LocalizedTextField* field = targetTextField.Self().Find<LocalizedTextField>();
    return GetTranslatedString(stringID, field ? field->MaxCharactersPerJapaneseLineBreak : -1);
}

bool LocalizationManager::HasTranslatedString(const std::string& stringID) const
{
    const std::string key = KeyOfString(stringID);
    if (key.empty() || !IsInitialized())
        return false;
    auto found = _translatedStringsDictionary->find(key);
    return found != _translatedStringsDictionary->end() && !found->second.empty();
}

std::vector<DropdownOption> LocalizationManager::GetTranslatedOptionData(Dropdown& dropdownToTranslate) const
{
    Object& object = dropdownToTranslate.Self();
    LocalizedDropdown* original = object.Find<LocalizedDropdown>();
    if (!original)
    {
        // Only the first call copies the options. The caller may then overwrite them with
        // translated ones; later calls still start from the ids kept here, as translated words
        // would not be found in the next language's table.
        original = &object.Add<LocalizedDropdown>();
        original->OriginalOptionData = dropdownToTranslate.Options;
    }
    std::vector<DropdownOption> translated;
    // Order and number stay the same, so a selected index still fits the new list. Only Text is
    // filled in; the other members of an option keep their defaults.
    for (const DropdownOption& option : original->OriginalOptionData)
        translated.push_back({.Text = GetTranslatedString(option.Text)});
    return translated;
}

std::string LocalizationManager::GetMonthPlusDay(const CalendarTime& dateTime) const
{
    // For month 3 and day 9, index 2 gives the id "Mar {0}", whose translation then receives the
    // 9. A month outside 1 to 12 makes at() throw, and so does a call before Initialize, when the
    // list is still empty.
    return Format(GetTranslatedString(_monthPlusDayFormats.at(static_cast<size_t>(dateTime.Month - 1))), dateTime.Day);
}

void LocalizationManager::SetCurrentLanguage(const std::string& languageCode)
{
    // Must come first, because load finds the language through this setting.
    SettingsManager::Instance()->SetCurrentLanguageID(languageCode);
    try
    {
        Above<SpokenLines>()->RefreshCommentDictionaryToMatchCurrentLanguage();
    }
    catch (const std::exception& error)
    {
        // Even without spoken lines, the interface can use the chosen language.
        TheLog().Warning("Some commentators' lines are missing in '" + languageCode + "': " + error.what());
    }
    load();
    // Comes last, because listeners such as LocalizedTextField read the new texts and fonts from
    // here as soon as they are called.
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::UILanguageChanged);
}

const LanguageDefinition* LocalizationManager::GetCurrentLanguage() const
{
    return GetLanguageDefinition(SettingsManager::Instance()->GetCurrentLanguageID());
}

const LanguageDefinition& LocalizationManager::current() const
{
    if (const LanguageDefinition* language = GetCurrentLanguage())
        return *language;
    // Reached when the stored code has no definition. Before the first successful load
    // _loadedLanguageCode is empty, which finds nothing, so the call throws.
    if (const LanguageDefinition* shown = GetLanguageDefinition(_loadedLanguageCode))
        return *shown;
    throw notSpoken();
}

const LanguageDefinition* LocalizationManager::GetLanguageDefinition(const std::string& languageID) const
{
    // The match is exact, case included: "zh-cn" does not find "zh-CN". The result points into
    // SupportedLanguages, so it must not be kept across a change to that list.
    for (const LanguageDefinition& language : SupportedLanguages)
        if (!languageID.empty() && language.LanguageCode == languageID)
            return &language;
    return nullptr;
}

std::string LocalizationManager::GetCurrentLanguageCode() const { return current().LanguageCode; }

bool LocalizationManager::IsNonDefaultLanguage() const
{
    // Compares the stored code, not the loaded one, so an unsupported code also counts as not the
    // default.
    return SettingsManager::Instance()->GetCurrentLanguageID() != GetDefaultLanguageID();
}

int LocalizationManager::GetCurrentLanguageDropdownIndex() const
{
    const LanguageDefinition* language = GetCurrentLanguage();
    // The distance from the start of the list is the index: the third language gives 2. This works
    // because the pointer comes from SupportedLanguages itself, and a dropdown must list the
    // languages in that same order.
    return language ? static_cast<int>(language - SupportedLanguages.data()) : -1;
}

std::string LocalizationManager::GetLanguageBasedOnSystemLanguage(const std::string& currentGameLanguage) const
{
    return GetLanguageBasedOn(GetSystemLanguageCode(), currentGameLanguage);
}

std::string LocalizationManager::GetLanguageBasedOn(const std::string& system,
                                                    const std::string& currentGameLanguage) const
{
    const bool isValid = IsValidLanguage(currentGameLanguage);
    const std::string last = SettingsManager::Instance()->GetLastLanguageID();
    if (!isValid)
        return !system.empty() ? system : !last.empty() ? last : GetDefaultLanguageID();
    // A current language equal to the last one gives way to the system's: with "fr" as both and
    // system "de", the result is "de". With current "es" and last "fr", "es" stays. It also stays
    // if either the last or the system language is empty.
    const bool followsSystem = !last.empty() && currentGameLanguage == last;
    return followsSystem && !system.empty() ? system : currentGameLanguage;
}

// Returns an empty string if nothing matches. The template's body is visible in this file only, so
// its callers must stay here as well.
template <class Matches>
std::string LocalizationManager::codeOfFirst(Matches&& matches) const
{
    for (const LanguageDefinition& language : SupportedLanguages)
        if (matches(language))
            return language.LanguageCode;
    return {};
}

std::string LocalizationManager::GetLanguageIDFromSteamLanguageID(const std::string& id) const
{
    return codeOfFirst([&](const LanguageDefinition& language) { return language.SteamLanguageID == id; });
}

std::string LocalizationManager::GetLanguageIDFromPs4LanguageID(int id) const
{
    return codeOfFirst([&](const LanguageDefinition& language) { return language.PS4LanguageID == id; });
}

std::string LocalizationManager::GetLanguageIDFromXboxLanguageID(const std::string& id) const
{
    // Unlike the Steam ids above, which must match exactly, these codes may differ in case.
    return codeOfFirst([&](const LanguageDefinition& language)
                       { return EqualIgnoringCase(language.XboxOneLanguageCode, id); });
}

std::string LocalizationManager::GetLanguageIDFromSwitchLanguageID(const std::string& id) const
{
    return codeOfFirst([&](const LanguageDefinition& language)
                       { return EqualIgnoringCase(language.SwitchLanguageCode, id); });
}

std::shared_ptr<Font>
LocalizationManager::GetUIMeshTextFontForCurrentLanguage(const std::shared_ptr<Font>& originalFont) const
{
    return current().GetMeshTextFontFor(originalFont);
}

std::shared_ptr<Sprite> LocalizationManager::GetFlagImage(const std::string& languageCode) const
{
    const LanguageDefinition* language = GetLanguageDefinition(languageCode);
    // Also null if the language is supported but has no flag assigned.
    return language ? language->FlagImage : nullptr;
}

bool LocalizationManager::CurrentLanguageHasRealtimeAudioOverrides() const
{
    return Above<SpokenLines>()->HasSpokenLanguageOverride(GetCurrentLanguageCode());
}

} // namespace tarnwick
