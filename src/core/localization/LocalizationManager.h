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

/// Translates text ids into the player's language. Ids are not case-sensitive. An id without a translation is shown as
/// "[nl: id]". Until Initialize, every text is empty.
///
/// Each language has a table, such as "PathUnderResourcesToUISpreadsheet-en". Each line contains an id, a tab and a
/// text, in which <br> is a line break.
class LocalizationManager : public Singleton<LocalizationManager>
{
public:
    /// The first one is the default.
    std::vector<LanguageDefinition> SupportedLanguages;
    std::string PathUnderResourcesToUISpreadsheet;

    static void Describe(TypeOf<LocalizationManager>& type);
    void Initialize();
    bool IsInitialized() const { return _translatedStringsDictionary.has_value(); }

    /// Breaks Japanese text into lines of about this many characters, between phrases; -1 for no breaks.
    std::string GetTranslatedString(const std::string& stringID, int maxCharactersBeforeJapaneseLineBreak = -1) const;
    /// The same, with the settings of that label's LocalizedTextField.
    std::string GetTranslatedString(const std::string& stringID, const Label& targetTextField) const;
    bool HasTranslatedString(const std::string& stringID) const;
    /// Returns the options in the current language. The dropdown remembers the original ones.
    std::vector<DropdownOption> GetTranslatedOptionData(Dropdown& dropdownToTranslate) const;
    /// Returns a date like "Mar 9".
    std::string GetMonthPlusDay(const CalendarTime& dateTime) const;

    /// Saves the choice, loads the texts and dispatches "UILanguageChanged". Throws if there is no such language; the
    /// old texts then stay.
    void SetCurrentLanguage(const std::string& languageCode);
    /// Null if the code is not supported.
    const LanguageDefinition* GetCurrentLanguage() const;
    const LanguageDefinition* GetLanguageDefinition(const std::string& languageID) const;
    std::string GetCurrentLanguageCode() const;
    std::string GetDefaultLanguageID() const { return SupportedLanguages.at(0).LanguageCode; }
    bool IsValidLanguage(const std::string& languageCode) const { return GetLanguageDefinition(languageCode); }
    bool IsNonDefaultLanguage() const;
    const std::vector<LanguageDefinition>& GetLanguagesForUIAndSubtitles() const { return SupportedLanguages; }
    int GetCurrentLanguageDropdownIndex() const;

    // The system's language. Empty if unknown.
    std::string GetSystemLanguageCode() const { return {}; } // not implemented for phones and desktops
    /// Returns the language to start with, given the last chosen one. If the player has never chosen, it is the
    /// system's.
    std::string GetLanguageBasedOnSystemLanguage(const std::string& currentGameLanguage) const;
    /// The same for a known system language.
    std::string GetLanguageBasedOn(const std::string& systemLanguage, const std::string& currentGameLanguage) const;
    std::string GetLanguageIDFromSteamLanguageID(const std::string& steamLanguageID) const;
    std::string GetLanguageIDFromPs4LanguageID(int ps4LanguageID) const;
    std::string GetLanguageIDFromXboxLanguageID(const std::string& xboxLanguageID) const;
    std::string GetLanguageIDFromSwitchLanguageID(const std::string& switchLanguageID) const;

    // How texts look in the current language. Null fonts leave texts unchanged.
    std::shared_ptr<Font> GetFontForCurrentLanguage() const { return _overrideFontForCurrentLanguage; }
    float GetOveerideUIFontScaleForCurrentLanguage() const { return _overrideFontScaleForCurrentLanguage; }
    std::shared_ptr<Font> GetUIMeshTextFontForCurrentLanguage(const std::shared_ptr<Font>& originalFont) const;
    std::shared_ptr<Font> GetCurrentSubtitlesFont() const { return current().SubtitlesFont; }
    float GetOutlineMultiplier() const { return current().OutlineMultiplier; }
    bool IsCurrentLanguageLogographic() const { return current().IsLogographic; }
    std::shared_ptr<Sprite> GetFlagImage(const std::string& languageCode) const;
    std::shared_ptr<Sprite> GetCurrentFlagImage() const { return current().FlagImage; }
    /// True if the language has recorded speech of its own.
    bool CurrentLanguageHasRealtimeAudioOverrides() const;

private:
    /// After a failed switch, this is the language whose texts are still shown.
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
