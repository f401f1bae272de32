#include "ui/match/EmoteSettingsUI.h"
#include "core/audio/WorldAudioSource.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/session/Session.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Slider.h"
#include "match/EmoteManager.h"
#include "match/MultiplayerMatchManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
/// Real seconds between two samples of the voice.
constexpr double betweenPreviews = 0.5;
/// Index of the emote that gets the focus first with a controller. It is on the side of the voices.
constexpr size_t firstFocus = 2;
} // namespace

void EmoteSettingsUI::Describe(TypeOf<EmoteSettingsUI>& type)
{
    using T = EmoteSettingsUI;
    type.Base<GamePanel>();
    type.Field("MainContainer", &T::MainContainer);
    type.Field("EmoteSelectionUI", &T::EmoteSelectionUI);
    type.Field("ActiveEmoteIconTemplate", &T::ActiveEmoteIconTemplate);
    type.Field("InactiveEmoteIconTemplate", &T::InactiveEmoteIconTemplate);
    type.Field("ActiveEmoteContainer", &T::ActiveEmoteContainer);
    type.Field("InactiveEmotesContainer", &T::InactiveEmotesContainer);
    type.Field("ActiveIconRadius", &T::ActiveIconRadius);
    type.Field("ActiveEmoteScale", &T::ActiveEmoteScale);
    type.Field("RotationOffsetDeg", &T::RotationOffsetDeg);
    type.Field("VoiceDropdown", &T::VoiceDropdown);
    type.Field("PitchAdjustmentSlider", &T::PitchAdjustmentSlider);
    type.Method("OnCancelSelectEmoteClicked", &T::OnCancelSelectEmoteClicked);
    type.Method("OnVoiceDropdownChanged", &T::OnVoiceDropdownChanged);
    type.Method("OnPitchAdjustmentSliderUpdated", &T::OnPitchAdjustmentSliderUpdated);
}

// --- Opening ---

void EmoteSettingsUI::Show()
{
    Self().SetActive(true);
    MainContainer->SetActive(true);
    EmoteSelectionUI->SetActive(false);
    _lastPreviewSoundPlayedTime = Time().UnscaledNow; // the code below sets the controls, not the player
    fillIcons();
    fillVoices();
}

void EmoteSettingsUI::fillIcons()
{
    _selectedActiveEmoteIcon = nullptr;
    ActiveEmoteContainer->Self().DestroyChildren();
    InactiveEmotesContainer->Self().DestroyChildren();
    const EmoteManager& emotes = *EmoteManager::Instance();
    // Includes exclusive emotes that the player no longer has, so that others can take their places.
    std::vector<const EmoteDefinition*> chosen;
    for (const std::string& id : SettingsManager::Instance()->GetSelectedEmoteIDs())
        if (const EmoteDefinition* emote = emotes.GetEmoteByID(id))
            chosen.push_back(emote);
    _activeIcons = PlaceEmotesOnCircle(chosen, *ActiveEmoteIconTemplate, ActiveEmoteContainer->Self(), ActiveIconRadius,
                                       RotationOffsetDeg);
    for (EmoteSelectionUIItem* icon : _activeIcons)
    {
        icon->Self().SetLocalScale(Vector3::One() * ActiveEmoteScale);
        icon->SetIconClickedCallback({this, &EmoteSettingsUI::OnActiveEmoteButtonClicked});
    }
    focusOnWheel();
    _libraryIcons.clear();
    for (const EmoteDefinition* emote : emotes.GetInactiveEmoteDefinitions())
    {
        Object& icon =
            App::Current().World.Instantiate(*InactiveEmoteIconTemplate, Placement(InactiveEmotesContainer->Self()));
        EmoteSelectionUIItem& item = *_libraryIcons.emplace_back(*icon.Find<EmoteSelectionUIItem>());
        item.Initialize(*emote, 0);
        item.SetIconClickedCallback({this, &EmoteSettingsUI::OnLibraryEmoteButtonClicked});
    }
}

void EmoteSettingsUI::fillVoices()
{
    const EmoteManager& emotes = *EmoteManager::Instance();
    const SettingsManager& settings = *SettingsManager::Instance();
    VoiceDropdown->Options.clear();
    for (int voice = 1; voice < emotes.NumVoiceAlternatives; ++voice)
        VoiceDropdown->Options.push_back({.Text = Format(Translated("emoteVoiceNumber"), voice)});
    const float pitch = settings.GetEmotePitchAdjustment();
    VoiceDropdown->SetValue(settings.GetEmoteVoiceID() - 1);
    VoiceDropdown->RefreshShownValue();
    PitchAdjustmentSlider->Minimum = emotes.PitchLimits.Min;
    PitchAdjustmentSlider->Maximum = emotes.PitchLimits.Max;
    PitchAdjustmentSlider->SetValue(pitch);
}

void EmoteSettingsUI::focusOnWheel() const
{
    if (_selectedActiveEmoteIcon)
        FocusOn(*_selectedActiveEmoteIcon);
    else if (_activeIcons.size() > firstFocus)
        FocusOn(*_activeIcons[firstFocus]);
}

bool EmoteSettingsUI::StepBack(const BackPress& press)
{
    if (!IsEmoteLibraryOpen())
        return GamePanel::StepBack(press);
    OnCancelSelectEmoteClicked();
    return true;
}

void EmoteSettingsUI::Hide()
{
    GamePanel::Hide();
    const Session& session = TheSession();
    if (session.IsRunning() && !session.IsServer() && !session.IsSinglePlayer())
        MultiplayerMatchManager::Instance()->SendClientCharacterCustomizationEvent();
}

// --- The wheel ---

void EmoteSettingsUI::HideEmoteLibraryUI()
{
    MainContainer->SetActive(true);
    EmoteSelectionUI->SetActive(false);
    focusOnWheel();
}

void EmoteSettingsUI::endSelection()
{
    HideEmoteLibraryUI();
    if (_selectedActiveEmoteIcon)
        _selectedActiveEmoteIcon->SetSelected(false);
    _selectedActiveEmoteIcon = nullptr;
}

void EmoteSettingsUI::OnActiveEmoteButtonClicked(EmoteSelectionUIItem& activeIcon)
{
    if (!_selectedActiveEmoteIcon)
    {
        activeIcon.SetSelected(true);
        EmoteSelectionUI->SetActive(true);
        MainContainer->SetActive(false);
        if (!_libraryIcons.empty())
            FocusOn(*_libraryIcons.front());
        _selectedActiveEmoteIcon = activeIcon;
        return;
    }
    EmoteSelectionUIItem& other = *_selectedActiveEmoteIcon;
    if (&other != &activeIcon)
    {
        // The saved list may contain emotes that are not shown, so positions on the wheel are not positions in the
        // list.
        std::vector<std::string> ids = SettingsManager::Instance()->GetSelectedEmoteIDs();
        const EmoteDefinition &here = activeIcon.GetEmoteDefinition(), &there = other.GetEmoteDefinition();
        const auto first = std::ranges::find(ids, here.EmoteID), second = std::ranges::find(ids, there.EmoteID);
        if (first != ids.end() && second != ids.end())
        {
            std::iter_swap(first, second);
            SettingsManager::Instance()->SetSelectedEmoteIDs(ids);
            activeIcon.Initialize(there, activeIcon.GetLayoutAngle());
            other.Initialize(here, other.GetLayoutAngle());
        }
    }
    endSelection();
}

void EmoteSettingsUI::OnLibraryEmoteButtonClicked(EmoteSelectionUIItem& libraryIcon)
{
    if (!_selectedActiveEmoteIcon)
        return;
    const EmoteDefinition& chosen = libraryIcon.GetEmoteDefinition();
    const EmoteDefinition& replaced = _selectedActiveEmoteIcon->GetEmoteDefinition();
    std::vector<std::string> ids = SettingsManager::Instance()->GetSelectedEmoteIDs();
    if (const auto place = std::ranges::find(ids, replaced.EmoteID); place != ids.end())
    {
        *place = chosen.EmoteID;
        SettingsManager::Instance()->SetSelectedEmoteIDs(ids);
    }
    _selectedActiveEmoteIcon->Initialize(chosen, _selectedActiveEmoteIcon->GetLayoutAngle());
    libraryIcon.Initialize(replaced, 0);
    endSelection();
}

void EmoteSettingsUI::OnCancelSelectEmoteClicked() { endSelection(); }

// --- The voice ---

void EmoteSettingsUI::OnVoiceDropdownChanged()
{
    SettingsManager::Instance()->SetEmoteVoiceID(VoiceDropdown->Value() + 1);
    tryPlayPreview();
}

void EmoteSettingsUI::OnPitchAdjustmentSliderUpdated()
{
    SettingsManager::Instance()->SetEmotePitchAdjustment(PitchAdjustmentSlider->Value());
    tryPlayPreview();
}

void EmoteSettingsUI::tryPlayPreview()
{
    if (Time().UnscaledNow - _lastPreviewSoundPlayedTime <= betweenPreviews)
        return;
    Camera* ear = Camera::Main();
    if (!ear)
        return TheLog().Warning("There is no main camera, so the voice cannot be played");
    const SettingsManager& settings = *SettingsManager::Instance();
    const std::string line = EmoteManager::Instance()->GetRandomEmoteSpeechSequence(settings.GetEmoteVoiceID());
    if (line.empty())
        return;
    if (WorldAudioSource* sound = SpeechAudioManager::Instance()->PlayClipAtTransform(line, ear->Self(), 0, 1, nullptr))
        sound->SetPitchOffset(settings.GetEmotePitchAdjustment());
    _lastPreviewSoundPlayedTime = Time().UnscaledNow;
}

} // namespace tarnwick
