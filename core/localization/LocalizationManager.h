#pragma once
#include "core/foundation/Singleton.h"
#include "core/localization/LanguageDefinition.h"
#include "engine/base/Calendar.h"
#include <map>

namespace tarnwick
{

class Dropdown;
class Label;
struct DropdownOption;

/// Turns ids of texts into texts of the player's language. An id is found whatever its letter case; one without a
/// translation shows as "[nl: id]". Before Initialize every text is empty.
///
/// The tables are texts, one a language, "PathUnderResourcesToUISpreadsheet-en": an id, a tab and a text on each line,
/// and <br> where a line breaks.
class LocalizationManager : public Singleton<LocalizationManager>
{
public:
    /// The first is the default.
    std::vector<LanguageDefinition> SupportedLanguages;
    std::string PathUnderResourcesToUISpreadsheet;

    static void Describe(TypeOf<LocalizationManager>& type);
    void Initialize();
    bool IsInitialized() const { return _translatedStringsDictionary.has_value(); }

    /// Japanese breaks into lines of about so many characters, between phrases; -1 for none.
    std::string GetTranslatedString(const std::string& stringID, int maxCharactersBeforeJapaneseLineBreak = -1) const;
    /// The same, as the LocalizedTextField of that label wants it.
    std::string GetTranslatedString(const std::string& stringID, const Label& targetTextField) const;
    bool HasTranslatedString(const std::string& stringID) const;
    /// The options in the present language. What they were before is remembered on the dropdown.
    std::vector<DropdownOption> GetTranslatedOptionData(Dropdown& dropdownToTranslate) const;
    /// "Mar 9".
    std::string GetMonthPlusDay(const CalendarTime& dateTime) const;

    /// Keeps the choice, reads the texts and tells everybody. Throws when there is no such language: then the old texts
    /// stay.
    void SetCurrentLanguage(const std::string& languageCode);
    /// None for a code that is not supported.
    const LanguageDefinition* GetCurrentLanguage() const;
    const LanguageDefinition* GetLanguageDefinition(const std::string& languageID) const;
    std::string GetCurrentLanguageCode() const;
    std::string GetDefaultLanguageID() const { return SupportedLanguages.at(0).LanguageCode; }
    bool IsValidLanguage(const std::string& languageCode) const { return GetLanguageDefinition(languageCode); }
    bool IsNonDefaultLanguage() const;
    const std::vector<LanguageDefinition>& GetLanguagesForUIAndSubtitles() const { return SupportedLanguages; }
    int GetCurrentLanguageDropdownIndex() const;

    // The language of the machine. Empty answers mean none.
    std::string GetSystemLanguageCode() const { return {}; } // phones and desktops are not asked
    /// What to begin with, given what was chosen last. Whoever never chose follows the machine.
    std::string GetLanguageBasedOnSystemLanguage(const std::string& currentGameLanguage) const;
    /// The same for a known language of the machine.
    std::string GetLanguageBasedOn(const std::string& systemLanguage, const std::string& currentGameLanguage) const;
    std::string GetLanguageIDFromSteamLanguageID(const std::string& steamLanguageID) const;
    std::string GetLanguageIDFromPs4LanguageID(int ps4LanguageID) const;
    std::string GetLanguageIDFromXboxLanguageID(const std::string& xboxLanguageID) const;
    std::string GetLanguageIDFromSwitchLanguageID(const std::string& switchLanguageID) const;

    // How texts look in the present language; none leaves them as they are.
    std::shared_ptr<Font> GetFontForCurrentLanguage() const { return _overrideFontForCurrentLanguage; }
    float GetOveerideUIFontScaleForCurrentLanguage() const { return _overrideFontScaleForCurrentLanguage; }
    std::shared_ptr<Font> GetUIMeshTextFontForCurrentLanguage(const std::shared_ptr<Font>& originalFont) const;
    std::shared_ptr<Font> GetCurrentSubtitlesFont() const { return current().SubtitlesFont; }
    float GetOutlineMultiplier() const { return current().OutlineMultiplier; }
    bool IsCurrentLanguageLogographic() const { return current().IsLogographic; }
    std::shared_ptr<Sprite> GetFlagImage(const std::string& languageCode) const;
    std::shared_ptr<Sprite> GetCurrentFlagImage() const { return current().FlagImage; }
    /// Whether it has spoken lines of its own.
    bool CurrentLanguageHasRealtimeAudioOverrides() const;

private:
    /// After a switch that failed, the language whose texts are still shown.
    const LanguageDefinition& current() const;
    template <class Matches>
    std::string codeOfFirst(Matches&& matches) const;
    void load();

    std::optional<std::map<std::string, std::string>> _translatedStringsDictionary;
    std::string _loadedLanguageCode;
    std::shared_ptr<Font> _overrideFontForCurrentLanguage;
    float _overrideFontScaleForCurrentLanguage = 1;
    std::vector<std::string> _monthPlusDayFormats;
};

} // namespace tarnwick
