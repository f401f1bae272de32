/*
 * Loads the player's settings, brings them into a usable state and gives the rest of the game
 * access to them. Initialize has to run first: it either repairs and migrates a loaded record or
 * fills in defaults for a new player, then checks the language and applies vsync. All methods
 * share the one record _data. Setters change it through set, and some then pass the value on to
 * the renderer or window, or dispatch a global event. Initialize relies on DataRepository,
 * LocalizationManager and an EmoteChoices above this component, and uses them without null checks.
 */
#include "core/settings/SettingsManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/BrassmothQualityLevels.h"
#include "core/settings/EmoteChoices.h"
#include "engine/base/Calendar.h"
#include "engine/input/Window.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Dropdown.h"

namespace tarnwick
{

namespace
{
// Loading and saving share this name. If it changes, existing records are no longer found and
// players start with defaults.
constexpr const char* fileName = "SettingsData";

// Keeps to the rule of SettingsData that a text which has never been set is absent rather than
// empty.
std::optional<std::string> textOrNone(const std::string& text)
{
    return text.empty() ? std::nullopt : std::optional(text);
}

// An enum read from a file can hold any number. One that matches no entry is replaced by `usual`:
// for GarbageSettings, 2 stays, while 7 is replaced.
template <class Choice>
void replaceUnknown(Choice& choice, Choice usual)
{
    if (std::ranges::count(EnumEntries<Choice>(), static_cast<int64_t>(choice), &EnumEntry::Value) == 0)
        choice = usual;
}

/// Returns options with the translations of these ids, in the same order.
std::vector<DropdownOption> optionsOf(std::initializer_list<const char*> stringIDs)
{
    std::vector<DropdownOption> options;
    for (const char* id : stringIDs)
        options.push_back({.Text = LocalizationManager::Instance()->GetTranslatedString(id)});
    return options;
}
} // namespace

// Covers only the limits and defaults. The player's own values are in _data, which SettingsData
// describes and which is stored separately.
void SettingsManager::Describe(TypeOf<SettingsManager>& type)
{
    type.Field("MinMouseSensitivity", &SettingsManager::MinMouseSensitivity);
    type.Field("MaxMouseSensitivity", &SettingsManager::MaxMouseSensitivity);
    type.Field("DefaultMouseSensitivity", &SettingsManager::DefaultMouseSensitivity);
    type.Field("MinControllerSensitivity", &SettingsManager::MinControllerSensitivity);
    type.Field("MaxControllerSensitivity", &SettingsManager::MaxControllerSensitivity);
    type.Field("DefaultControllerSensitivity", &SettingsManager::DefaultControllerSensitivity);
    type.Field("MinGyroSensitivity", &SettingsManager::MinGyroSensitivity);
    type.Field("MaxGyroSensitivity", &SettingsManager::MaxGyroSensitivity);
    type.Field("DefaultGyroSensitivity", &SettingsManager::DefaultGyroSensitivity);
    type.Field("DefaultInvertMouse", &SettingsManager::DefaultInvertMouse);
    type.Field("DefaultEqualLookRatio", &SettingsManager::DefaultEqualLookRatio);
    type.Field("DefaultInvertController", &SettingsManager::DefaultInvertController);
    type.Field("DefaultSubtitles", &SettingsManager::DefaultSubtitles);
    type.Field("DefaultVoiceChat", &SettingsManager::DefaultVoiceChat);
    type.Field("DefaultCrossNetworkPlayEnabled", &SettingsManager::DefaultCrossNetworkPlayEnabled);
    type.Field("DefaultSoundVolume", &SettingsManager::DefaultSoundVolume);
    type.Field("DefaultMusicVolume", &SettingsManager::DefaultMusicVolume);
    type.Field("DefaultCommentatorVolume", &SettingsManager::DefaultCommentatorVolume);
    type.Field("DefaultMaxTwitchSpawnsPerEnemyType", &SettingsManager::DefaultMaxTwitchSpawnsPerEnemyType);
    type.Field("DefaultMinTierForTwitchSpawnPerEnemyType", &SettingsManager::DefaultMinTierForTwitchSpawnPerEnemyType);
    type.Field("DefaultWorkshopinEndlessPolicy", &SettingsManager::DefaultWorkshopinEndlessPolicy);
    type.Field("DefaultMaxTwitchEnemiesPerPlayerPerRound", &SettingsManager::DefaultMaxTwitchEnemiesPerPlayerPerRound);
    type.Field("DefaultTwitchSpawnsAddedPerDifficultyTier",
               &SettingsManager::DefaultTwitchSpawnsAddedPerDifficultyTier);
    type.Field("DefaultTwitchSpawnsStartNumber", &SettingsManager::DefaultTwitchSpawnsStartNumber);
}

void SettingsManager::Initialize()
{
    // Starts from a fresh record, so members that the file lacks get their defaults and a second
    // call keeps nothing from the first.
    _data = {};
    _hadSettingsDataSaved = DataRepository::Instance()->TryLoad(fileName, _data);
    _isInitialized = true;
    if (_hadSettingsDataSaved)
    {
        // repair has to come first: it decides about the commentator volume by the HasMigratedUpTo
        // that was loaded, which MigrateUpToMax may raise.
        repair();
        MigrateUpToMax();
    }
    else
        createDefaultData();
    // Needed after both branches, since either can leave a language that the game does not have.
    checkLanguage();
    refreshVsyncOn();
    if (GameVersionManager::IsSwitchBuild())
        SetSwitchHardcodedSettings();
    DataRepository::Instance()->SaveDataContainer();
}

void SettingsManager::saveData() { DataRepository::Instance()->Save(_data, fileName); }

// Builds the record for a player without saved settings. Members that are not assigned here keep
// their defaults from SettingsData, for example StoryDifficultyIndex 0.
void SettingsManager::createDefaultData()
{
    _data.MouseSensitivity = DefaultMouseSensitivity;
    _data.InvertMouse = DefaultInvertMouse;
    _data.GyroSensitivity = DefaultGyroSensitivity;
    _data.EqualLookRatio = DefaultEqualLookRatio;
    setControllerSensitivityAndInvertToDefault();
    const Renderer* renderer = App::Current().Find<Renderer>();
    // Without a renderer, the new record gets the name of level 1, Good.
    const int quality = renderer ? renderer->Quality() : BrassmothQualityLevels::Good;
    _data.QualityName = Renderer::QualityLevels().at(static_cast<size_t>(quality)).Name;
    _data.ShowSubtitles = DefaultSubtitles;
    _data.VoiceChat = DefaultVoiceChat;
    _data.SoundVolume = DefaultSoundVolume;
    _data.MusicVolume = DefaultMusicVolume;
    _data.CommentatorVolume = DefaultCommentatorVolume;
    InitializeDefaultMinTiersForEnemies();
    initializeControllerConfig();
    _data.MaxTwitchEnemiesPerPlayerPerRound = DefaultMaxTwitchEnemiesPerPlayerPerRound;
    _data.WorkshopInEndlessPolicy = DefaultWorkshopinEndlessPolicy;
    _data.TwitchSpawnsAddedPerDifficultyTier = DefaultTwitchSpawnsAddedPerDifficultyTier;
    _data.TwitchSpawnsStartNumber = DefaultTwitchSpawnsStartNumber;
    _data.HasSeenPrivacyPolicyArrow = true;
    // HasMigratedFrom04 stays false. repair sets it on the next load, and a HasMigratedUpTo above
    // 0 then keeps the commentator volume from being reset.
    _data.HasMigratedFrom05 = _data.HasMigratedFrom08 = _data.HasMigratedFrom080 = true;
    // On Xbox One, the Uninitialized from the constructor has to survive, so that a default is not
    // taken for the player's choice.
    if (!GameVersionManager::IsXboxOneBuild())
        _data.MultiplayerCrossNetworkPlayEnabled = DefaultCrossNetworkPlayEnabled;
    // Has to be set before the call of MigrateUpToMax below, which would otherwise take the new
    // record for an old one.
    _data.HasMigratedUpTo = MaxMigratedUpTo;
    _data.SelectedEmotes = Above<EmoteChoices>()->GetDefaultSelectedEmoteIDs();
    chooseEmoteVoice();
    _data.CustomCoopChallengesUseFriendlyFire = true;
    const LocalizationManager& languages = *LocalizationManager::Instance();
    _data.UILanguageID = languages.GetLanguageBasedOnSystemLanguage("");
    _data.LastUILanguageID = textOrNone(languages.GetSystemLanguageCode());
    _data.VsyncOn = true;
    MigrateUpToMax(); // with a current record, this only adds the entries that every record must have
}

void SettingsManager::bringIntoRanges()
{
    // The comparison is written so that NaN becomes the lowest value, as NaN >= lowest is false;
    // std::clamp would return the NaN. With the limits 0 and 1, 1.5 becomes 1 and -0.2 becomes 0.
    const auto limit = [](float& value, float lowest, float highest)
    { value = value >= lowest ? std::min(value, highest) : lowest; };
    limit(_data.MouseSensitivity, MinMouseSensitivity, MaxMouseSensitivity);
    limit(_data.ControllerSensitivity, MinControllerSensitivity, MaxControllerSensitivity);
    limit(_data.GyroSensitivity, MinGyroSensitivity, MaxGyroSensitivity);
    for (float* volume : {&_data.SoundVolume, &_data.MusicVolume, &_data.CommentatorVolume})
        limit(*volume, 0, 1);
    // These numbers have no upper limit here; only negative ones are changed.
    for (int* number :
         {&_data.MaxTwitchEnemiesPerPlayerPerRound, &_data.TwitchSpawnsAddedPerDifficultyTier,
          &_data.TwitchSpawnsStartNumber, &_data.MultiplayerCharacterModelIndex, &_data.MultiplayerFavColorIndex})
        *number = std::max(*number, 0);

    // A fresh record provides the fallbacks, so the one for cross-network play fits the current
    // build.
    const SettingsData usual;
    replaceUnknown(_data.GyroscopeWorkMode, usual.GyroscopeWorkMode);
    replaceUnknown(_data.WorkshopInEndlessPolicy, DefaultWorkshopinEndlessPolicy);
    replaceUnknown(_data.PreferredRegion, usual.PreferredRegion);
    replaceUnknown(_data.GarbageSettings, usual.GarbageSettings);
    replaceUnknown(_data.MultiplayerCrossNetworkPlayEnabled, usual.MultiplayerCrossNetworkPlayEnabled);
    // Out-of-range numbers move to the nearest level: 5 becomes 2, Insane, and -1 becomes 0,
    // Normal.
    _data.StoryDifficultyIndex = std::clamp(_data.StoryDifficultyIndex, 0, static_cast<int>(DifficultyLevel::Insane));
}

// Makes a loaded record usable while keeping valid choices. The ranges come first because later
// steps build on them, and the single migration steps come last.
void SettingsManager::repair()
{
    bringIntoRanges();
    // On consoles the saved quality is not applied. Elsewhere an unknown name selects the last
    // level, see GetSavedQualityIndex.
    if (Renderer* renderer = App::Current().Find<Renderer>(); renderer && !GameVersionManager::IsConsoleBuild())
        renderer->SetQuality(GetSavedQualityIndex());
    if (!_data.MaxTwitchEnemiesPerRound)
        InitializeDefaultMaxTwitchEnemiesPerRound();
    if (!_data.MinTierForTwitchEnemySpawns)
        InitializeDefaultMinTiersForEnemies();
    if (!_data.ControllerConfig)
        initializeControllerConfig();
    // Also catches negative numbers: bringIntoRanges has already turned -3 into 0, which becomes
    // the default here.
    if (_data.MaxTwitchEnemiesPerPlayerPerRound == 0)
        _data.MaxTwitchEnemiesPerPlayerPerRound = DefaultMaxTwitchEnemiesPerPlayerPerRound;

    // A single emote that no longer exists replaces the whole selection, not just that emote.
    const EmoteChoices& emotes = *Above<EmoteChoices>();
    if (GetSelectedEmoteIDs().empty() || !emotes.AreEmotesValid(GetSelectedEmoteIDs()))
        _data.SelectedEmotes = emotes.GetDefaultSelectedEmoteIDs();
    if (_data.EmoteVoiceID < 1)
        chooseEmoteVoice();

    // Follows the system's language only when it has changed since the last start. If it was "en"
    // and is now "de", the game switches to "de", provided it has that language. If it is still
    // "en", a "fr" chosen by the player stays.
    const LocalizationManager& languages = *LocalizationManager::Instance();
    const std::string system = languages.GetSystemLanguageCode();
    if (GetLastLanguageID() != system && languages.IsValidLanguage(system))
        _data.UILanguageID = system;
    // Updated even if the game lacks this language, so that the next start compares with the
    // system's latest state.
    _data.LastUILanguageID = textOrNone(system);

    // Once a record has a version number, its volumes were set by the player and must not change.
    if (!std::exchange(_data.HasMigratedFrom04, true) && _data.HasMigratedUpTo <= 0)
        _data.CommentatorVolume = DefaultCommentatorVolume;
    // std::exchange sets the flag and returns its old value, so each of these steps runs at most
    // once per record.
    if (!std::exchange(_data.HasMigratedFrom08, true))
        InitFlameRaptorMinTier();
    if (!std::exchange(_data.HasMigratedFrom080, true))
        _data.WorkshopInEndlessPolicy = DefaultWorkshopinEndlessPolicy;
}

// The last resort for the language: if the chosen ID is missing or unknown, the default language
// takes its place. The warning is logged before that, while the rejected ID can still be shown.
void SettingsManager::checkLanguage()
{
    const LocalizationManager& languages = *LocalizationManager::Instance();
    const std::string current = _data.UILanguageID.value_or("");
    if (languages.IsValidLanguage(current))
        return;
    TheLog().Warning("UILanguageID was not valid after init. System language: " + languages.GetSystemLanguageCode() +
                     ", _data.UILanguageID " + current + ", _data.LastUILanguageID " + GetLastLanguageID());
    SetCurrentLanguageID(languages.GetDefaultLanguageID());
}

// Draws voice and pitch together, so a new voice also replaces a pitch that was stored before.
void SettingsManager::chooseEmoteVoice()
{
    const EmoteChoices& emotes = *Above<EmoteChoices>();
    _data.EmoteVoiceID = emotes.GetRandomVoiceID();
    _data.EmotePitchAdjustment = emotes.GetRandomPitch();
}

void SettingsManager::setControllerSensitivityAndInvertToDefault()
{
    _data.ControllerSensitivity = DefaultControllerSensitivity;
    _data.InvertController = DefaultInvertController;
}

// Clears just three tutorial flags and leaves all other settings alone. Before Initialize it must
// not save, because _data would not yet hold the player's record and could replace the stored one.
void SettingsManager::ResetData()
{
    if (!_isInitialized)
        return;
    _data.HasSeenTutorialOverlay = _data.HasSeenTutorialOverlayBow = _data.HasSeenTutorialOverlayJetpack = false;
    saveData();
}

// Graphics.

void SettingsManager::SetVsyncOn(bool value)
{
    set(_data.VsyncOn, value);
    refreshVsyncOn();
}

// Applies the stored choice to the window. Without a window, or on consoles, the choice just stays
// in the record.
void SettingsManager::refreshVsyncOn()
{
    if (Window* window = App::Current().Find<Window>(); window && !GameVersionManager::IsConsoleBuild())
        window->VSync = _data.VsyncOn ? 1 : 0;
}

// Looks the level up by name, so a saved choice survives a change in the order of the levels. An
// absent or unknown name gives the last level, which is index 2 if there are three.
int SettingsManager::GetSavedQualityIndex() const
{
    const std::vector<QualityLevel>& levels = Renderer::QualityLevels();
    for (size_t i = 0; i < levels.size(); ++i)
        if (levels[i].Name == _data.QualityName)
            return static_cast<int>(i);
    return static_cast<int>(levels.size()) - 1;
}

// An index outside the list makes at() throw before the record or the renderer changes. This
// includes -1, which the cast turns into a huge number.
void SettingsManager::SetQuality(int qualityIndex)
{
    set(_data.QualityName, Renderer::QualityLevels().at(static_cast<size_t>(qualityIndex)).Name);
    if (Renderer* renderer = App::Current().Find<Renderer>())
        renderer->SetQuality(qualityIndex);
    // Comes last, so that the window ends up with the player's vsync choice whatever the quality
    // change did.
    refreshVsyncOn();
}

// Initialize calls this after loading, so on Switch these two values replace the stored ones at
// every start.
void SettingsManager::SetSwitchHardcodedSettings()
{
    SetMultiplayerCrossNetworkPlayEnabled(true);
    SetGarbageSettings(GarbageSettings::RemoveSomeGarbage);
    TheLog().Message("SetSwitchHardcodedSettings, Quality = " + std::to_string(GetSavedQualityIndex()));
}

// Changes only the window. SettingsData has no member for the resolution.
void SettingsManager::SetResolution(int width, int height)
{
    if (Window* window = App::Current().Find<Window>())
        window->SetResolution({.Width = width, .Height = height});
}

// Settings whose changes dispatch an event.

void SettingsManager::SetSoundVolume(float value)
{
    set(_data.SoundVolume, value);
    // Dispatched after the change, so that listeners who read the volume get the new one. The
    // other setters in this group keep the same order.
    DispatchEvent(GlobalEvents::SoundVolumeChanged);
}

void SettingsManager::SetMusicVolume(float value)
{
    set(_data.MusicVolume, value);
    DispatchEvent(GlobalEvents::MusicVolumeChanged);
}

void SettingsManager::SetCommentatorVolume(float value)
{
    set(_data.CommentatorVolume, value);
    DispatchEvent(GlobalEvents::CommentatorVolumeChanged);
}

// The record stores the opposite. Its default false therefore means that notifications are on.
void SettingsManager::SetDevLiveNotificationsEnabled(bool enabled)
{
    set(_data.DisableDevLiveNotifications, !enabled);
    DispatchEvent(GlobalEvents::DevIsLiveSettingChanged);
}

// Others.

std::vector<DropdownOption> SettingsManager::GetGyroSensitivityOptions() const
{
    // In the order of GyroscopeWorkMode, so an option's position equals the enum's number:
    // position 1 is WhenAimingBow.
    return optionsOf({"Gyro Disabled", "Gyro When Using Bow", "Gyro Always On"});
}

std::vector<DropdownOption> SettingsManager::GetDifficultyOptions() const
{
    // In the order of DifficultyLevel, so that position 2 is Insane.
    return optionsOf({"Normal", "Hard", "Insane"});
}

// A level that has no name is shown as its number.
std::string SettingsManager::GetStoryDifficultyString() const
{
    const std::string name = EnumName(GetStoryDifficultyLevel());
    return name.empty() ? std::to_string(_data.StoryDifficultyIndex) : name;
}

// The stored state counts only on consoles other than Switch, where it can still be Uninitialized.
// Other builds get Enabled whatever the record says.
CrossNetworkEnabledState SettingsManager::GetCachedMultiplayerCrossNetworkPlayEnabled() const
{
    const bool isAsked = GameVersionManager::IsConsoleBuild() && !GameVersionManager::IsSwitchBuild();
    return isAsked ? _data.MultiplayerCrossNetworkPlayEnabled : CrossNetworkEnabledState::Enabled;
}

std::future<CrossNetworkEnabledState> SettingsManager::GetMultiplayerCrossNetworkPlayEnabledAsync() const
{
    std::promise<CrossNetworkEnabledState> answer;
    GetMultiplayerCrossNetworkPlayEnabled([&](CrossNetworkEnabledState state) { answer.set_value(state); });
    return answer.get_future();
}

void SettingsManager::SetMultiplayerCrossNetworkPlayEnabled(bool enabled)
{
    set(_data.MultiplayerCrossNetworkPlayEnabled,
        enabled ? CrossNetworkEnabledState::Enabled : CrossNetworkEnabledState::Disabled);
}

// The stored choice takes effect only on an experimental branch. Elsewhere, or without a branch
// manager, the result is false, but the record keeps the choice.
bool SettingsManager::GetForceRelayConnection() const
{
    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    return branch && branch->IsExperimentalBranch && _data.ForceRelayConnection;
}

// Logs an error when called before Initialize but still returns a text, which is empty as long as
// no language is set.
std::string SettingsManager::GetCurrentLanguageID() const
{
    if (!_isInitialized)
        TheLog().Error("_data is null; Check if settings data is intialized correctly");
    return _data.UILanguageID.value_or("");
}

// Showing the same video again changes nothing. An absent value differs from every text, so the
// first link is stored in any case.
void SettingsManager::SetLastSeenTikTok(const std::string& linkUrl)
{
    if (_data.LastSeenTikTok != linkUrl)
        set(_data.LastSeenTikTok, linkUrl);
}

// The ID is assigned first, so that _data already holds it when set stores the matching time.
void SettingsManager::MarkMultiplayerWarningSeen(const std::string& messageID)
{
    _data.LastSeenMultiplayerWarningMessageID = messageID;
    set(_data.DateSeenMultiplayerWarningTicks, UtcNow());
}

// The cast comes before the division, so parts of a day count: after twelve hours the result is
// 0.5.
double SettingsManager::GetDaysSinceSeenMultiplayerWarningMessage() const
{
    return static_cast<double>(UtcNow() - _data.DateSeenMultiplayerWarningTicks) / TicksPerDay;
}

} // namespace tarnwick
