/*
 * Shifts an element by an offset chosen for the current language, on start and after each language
 * change. Every shift is measured from the position found on the first successful refresh.
 */
#include "core/localization/LocalizedUIPositionOffset.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"

namespace tarnwick
{

void LocalizedUIPositionOffset::OnStarted()
{
    refresh();
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (!events || std::exchange(_hasAddedEventListeners, true))
        return;
    events->AddEventListener(GlobalEvents::UILanguageChanged, this, &LocalizedUIPositionOffset::refresh);
    events->AddEventListener(GlobalEvents::GameInitializtionCompleted, this, &LocalizedUIPositionOffset::refresh);
}

void LocalizedUIPositionOffset::refresh()
{
    LocalizationManager* languages = LocalizationManager::Instance();
    // Panels are enabled before the settings are loaded, and asking for the language too early is an error.
    const LanguageDefinition* language =
        languages && languages->IsInitialized() ? languages->GetCurrentLanguage() : nullptr;
    Rectangle* element = Self().Find<Rectangle>();
    if (!language || !element)
        return;
    // Kept from the first pass, so offsets replace each other: from x 10 with offset 5, every
    // refresh gives 15, never 20.
    if (!_startPosition)
        _startPosition = element->AnchoredPosition();
    auto offset = std::find_if(LanguageOffsets.begin(), LanguageOffsets.end(),
                               [&](const auto& each) { return each.LanguageCode == language->LanguageCode; });
    // A language without an entry puts the element back at its start. Moves made by other code are
    // overwritten here.
    element->SetAnchoredPosition(*_startPosition +
                                 (offset == LanguageOffsets.end() ? Vector2() : offset->PositionOffset));
}

} // namespace tarnwick
