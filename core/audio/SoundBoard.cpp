#include "core/audio/SoundBoard.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/ui/Toggle.h"

namespace tarnwick
{

void SoundBoard::Describe(TypeOf<SoundBoard>& type)
{
    type.Field("Key", &SoundBoard::Key);
    type.Field("Sounds", &SoundBoard::Sounds);
    type.Field("Tracks", &SoundBoard::Tracks);
    type.Field("State", &SoundBoard::State);
}

void SoundBoard::OnStarted()
{
    SettingsManager::Instance()->Initialize();
    LocalizationManager::Instance()->Initialize();
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::UILanguageChanged);
    AudioManager::Instance()->Initialize();
    InputManager::Instance()->Initialize();
    InputManager::Instance()->SetCursorEnabled(true);
    AudioManager& player = *AudioManager::Instance();
    const AudioLibrary& library = *AudioLibrary::Instance();
    for (const std::string& name : library.GetAudioClipNames())
        addKey(*Sounds, name,
               [&player, &library, name]
               {
                   if (const auto* takes = library.GetAudioClips(name))
                       player.PlayClipGlobal(*takes);
                   else
                       player.PlayClipGlobal(*library.GetAudioClip(name));
               });
    for (const std::string& name : library.GetMusicClipNames())
        addKey(*Tracks, name, [&player, &library, name] { player.PlayMusicClip(*library.GetAudioClip(name)); });
}

void SoundBoard::addKey(Object& list, const std::string& name, std::function<void()> play)
{
    Object& key = App::Current().World.Instantiate(*Key, Placement(list));
    Label& label = *key.FindBelow<Label>();
    label.Text = name;
    label.LargestSize = label.Size; // long names shrink
    key.Find<Toggle>()->Changed.Add(Callback<bool>(*this, [play = std::move(play)](bool) { play(); }));
}

void SoundBoard::OnFrame()
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    State->Text = texts.GetTranslatedString("Sound") + ": " +
                  std::to_string(AudioManager::Instance()->GetNumSoundsPlaying()) + "   " +
                  texts.GetTranslatedString("Controls") + ": " +
                  (InputManager::Instance()->IsControllerActive() ? "Controller" : "Touch / Mouse");
}

} // namespace tarnwick
