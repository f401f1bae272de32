#include "ui/widgets/MenuHelpers.h"

#include "core/audio/AudioClipDefinition.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/input/Window.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "ui/AnalyticsManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"

namespace tarnwick
{

std::string Translated(const std::string& stringID)
{
    return LocalizationManager::Instance()->GetTranslatedString(stringID);
}

std::string ShortLine(const std::string& text, size_t mostLetters)
{
    std::u32string letters = ToCodePoints(text);
    std::ranges::replace_if(
        letters, [](char32_t letter) { return letter < 32; }, U' ');
    if (letters.size() > mostLetters)
        letters = letters.substr(0, mostLetters - 1) + U'…';
    return FromCodePoints(letters);
}

void FocusOn(Object* element)
{
    if (InputManager* input = InputManager::Instance())
        input->SetControllerSelectTarget(element);
}

void FocusOn(const Component& control) { FocusOn(&control.Self()); }

void FollowTabKey(const Object& panel)
{
    if (!App::Current().Get<Input>().WentDown(Key::Tab))
        return;
    std::vector<TextInput*> fields = panel.AllBelow<TextInput>();
    std::erase_if(fields, [](const TextInput* field) { return !field->IsInteractable(); });
    const auto typing = std::ranges::find_if(fields, &TextInput::IsTyping);
    if (typing == fields.end())
        return;
    TextInput& next = typing + 1 == fields.end() ? *fields.front() : *typing[1];
    next.Activate();
    if (ScrollView* list = next.FindAbove<ScrollView>())
        list->Show(*next.Find<Rectangle>());
}

void PlayMenuSound(const std::string& sound)
{
    const AudioLibrary* library = AudioLibrary::Instance();
    AudioManager* audio = AudioManager::Instance();
    if (!library || !audio)
        return;
    if (const auto* takes = library->GetAudioClips(sound))
        audio->PlayClipGlobal(*takes);
    else if (const AudioClipDefinition* clip = library->GetAudioClip(sound))
        audio->PlayClipGlobal(*clip);
}

void SetShown(const std::vector<Ref<Object>>& objects, bool shown)
{
    for (const Ref<Object>& object : objects)
        if (object)
            object->SetActive(shown);
}

void ShowFraction(float fraction, Image& fill, Label& label)
{
    fill.SetFillAmount(fraction);
    label.Text = std::to_string(static_cast<int>(std::floor(fraction * 100))) + "%";
}

Routine UntilInactive(Ref<Object> object)
{
    do
        co_await EndOfFrame();
    while (object && object->IsActive());
}

void OpenInBrowser(const std::string& address)
{
    const auto tell = [address] // so that the player can open it in some other way
    {
        if (GameUIRoot* panels = GameUIRoot::Instance())
            panels->MessageMenu->Show({.Title = Translated("noBrowser"), .Description = address, .HasMarkup = false});
    };
    if (Window* window = App::Current().Find<Window>())
        window->OpenAddress(address, tell);
}

void QuitGame()
{
    DispatchEvent(GlobalEvents::ExitGame);
    AnalyticsManager::Instance()->OnExitGame();
    App::Current().Quit();
}

} // namespace tarnwick
