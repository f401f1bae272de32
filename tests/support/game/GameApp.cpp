/*
 * Starts the game's managers in a world without a level, and counts sounds by comparing which
 * sources play from one sampling to the next.
 */
#include "tests/support/game/GameApp.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/WorldAudioSource.h"
#include "flow/GameFlowManager.h"
#include "tests/support/game/yard/YardTypes.h"

namespace tarnwick
{

GameApp::GameApp()
{
    AddGameAndYard(*this);
    _managers = World.Instantiate(*Resources.Template("flow/Managers"));
    Frames();
}

void GameApp::SetMode(GameMode mode) { _managers->Find<GameFlowManager>()->SetGameMode(mode); }

int Ears::Heard(const std::string& sound)
{
    // Takes a sample now, so that sounds begun since the last late frame count too. Sources
    // already known to be playing are not counted again.
    OnLateFrame();
    const AudioLibrary& library = *AudioLibrary::Instance();
    const auto* takes = library.GetAudioClips(sound);
    int count = 0;
    // A sound with several takes counts as the sum of them all; otherwise its single clip is
    // counted.
    for (const AudioClipDefinition& take : takes ? *takes : std::vector{*library.GetAudioClip(sound)})
        count += static_cast<int>(std::ranges::count(_begun, take.Clip.get()));
    return count;
}

void Ears::OnLateFrame()
{
    const std::vector<const SoundSource*> before = std::exchange(_playing, {});
    for (const WorldAudioSource* player : App::Current().World.All<WorldAudioSource>())
    {
        const SoundSource* source = player->Find<SoundSource>();
        if (!source->IsPlaying())
            continue;
        _playing.push_back(source);
        // Only a source that was silent at the previous sampling has begun, so a sound that plays
        // through 30 frames counts once.
        if (std::ranges::find(before, source) == before.end())
            _begun.push_back(source->Clip.get());
    }
}

} // namespace tarnwick
