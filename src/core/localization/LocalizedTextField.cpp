/*
 * Adapts a label to the current language whenever it is enabled, started or told of a language
 * change. All paths end in localize, which does nothing until the manager is initialized; the
 * event for completed initialization gives early labels another pass.
 */
#include "core/localization/LocalizedTextField.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"

namespace tarnwick
{

void LocalizedTextField::Describe(TypeOf<LocalizedTextField>& type)
{
    using T = LocalizedTextField;
    type.Field("LocalizationID", &T::LocalizationID);
    type.Field("DontTranslateText", &T::DontTranslateText);
    type.Field("DontTranslateOnStart", &T::DontTranslateOnStart);
    type.Field("DisableWrappingForLogographicLanguages", &T::DisableWrappingForLogographicLanguages);
    type.Field("MaxCharactersPerJapaneseLineBreak", &T::MaxCharactersPerJapaneseLineBreak);
}

void LocalizedTextField::ChangeIDAndTryLocalize(const std::string& newLocalizationId)
{
    if (newLocalizationId == LocalizationID)
        return;
    LocalizationID = newLocalizationId;
    localize();
}

void LocalizedTextField::ChangeTextAndTryLocalize(const std::string& newText)
{
    if (Label* label = Self().Find<Label>())
        label->Text = newText;
    // With the flag raised, localize adapts only the looks and leaves the new text alone. The old
    // value returns afterwards, so a later language change can translate again.
    const bool before = std::exchange(DontTranslateText, true);
    localize();
    DontTranslateText = before;
}

void LocalizedTextField::OnStarted()
{
    if (!DontTranslateOnStart)
        localize();
    GlobalEventManager* events = GlobalEventManager::Instance();
    // The flag is set only once a manager exists, so a later start can still register, but never
    // twice.
    if (!events || std::exchange(_hasAddedEventListeners, true))
        return;
    events->AddEventListener(GlobalEvents::UILanguageChanged, this, &LocalizedTextField::localize);
    events->AddEventListener(GlobalEvents::GameInitializtionCompleted, this, &LocalizedTextField::localize);
}

void LocalizedTextField::localize()
{
    LocalizationManager* languages = LocalizationManager::Instance();
    if (!languages || !languages->IsInitialized())
        return;
    if (!_textLabel)
        _textLabel = Self().Find<Label>();
    if (!_textLabel)
        return;
    Label& label = *_textLabel;
    // Takes the label's text as the id before the translation below overwrites it.
    if (!_hasEverTranslatedText && !DontTranslateText && LocalizationID.empty() &&
        languages->HasTranslatedString(label.Text))
    {
        LocalizationID = label.Text;
        _hasEverTranslatedText = true;
    }
    // Copied once, before the first change, so that repeated passes do not add up.
    if (!_original)
        _original = Design{label.Font, label.LargestSize, label.Outline, label.Wraps};

    if (!DontTranslateText && languages->HasTranslatedString(LocalizationID))
        label.Text = languages->GetTranslatedString(LocalizationID, MaxCharactersPerJapaneseLineBreak);

    const float outline = languages->GetOutlineMultiplier();
    label.Outline = _original->Outline * (outline > 0 ? outline : 1);
    label.Wraps =
        _original->Wraps && !(DisableWrappingForLogographicLanguages && languages->IsCurrentLanguageLogographic());
    // For example, size 36 at scale 0.9 gives 32.4, rounded to 32. Starting from the label's
    // current size, a second pass would give 29.
    label.LargestSize = std::rint(_original->LargestSize * languages->GetOveerideUIFontScaleForCurrentLanguage());
    // Looks up the original font, since the current one may already be a substitution.
    label.Font = languages->GetUIMeshTextFontForCurrentLanguage(_original->LabelFont);
    if (!label.Font)
        label.Font = languages->GetFontForCurrentLanguage();
    if (!label.Font)
        label.Font = _original->LabelFont;
}

} // namespace tarnwick
