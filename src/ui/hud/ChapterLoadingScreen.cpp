#include "ui/hud/ChapterLoadingScreen.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/ui/Image.h"
#include "engine/world/App.h"

namespace tarnwick
{

void LoadingBar::Describe(TypeOf<LoadingBar>& type) { type.Field("Fill", &LoadingBar::Fill); }
float LoadingBar::Progress() const { return Fill->FillAmount; }
void LoadingBar::SetProgress(float progress) { Fill->FillAmount = progress; }

void DelayLoadingScreenHiding::Describe(TypeOf<DelayLoadingScreenHiding>& type)
{
    type.Field("DelaySeconds", &DelayLoadingScreenHiding::DelaySeconds).IncludeInLevelEditor();
}

void ChapterLoadingScreen::Describe(TypeOf<ChapterLoadingScreen>& type)
{
    type.Base<GamePanel>();
    type.Field("LoadingBar", &ChapterLoadingScreen::LoadingBar);
}

bool ChapterLoadingScreen::StepBack(const BackPress&)
{
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
    return true;
}

void ChapterLoadingScreen::Show()
{
    _hiding.Stop();
    _objectsToInstantiateRemaining = _objectstoAwakenRemaining = 0;
    _screenState = ChapterLoadingScreenState::NOT_STARTED;
    LoadingBar->SetProgress(0);
    Self().SetActive(true);
}

void ChapterLoadingScreen::TryHideLoadingScreen()
{
    if (!Self().IsActive())
        return;
    if (const DelayLoadingScreenHiding* delay = App::Current().World.First<DelayLoadingScreenHiding>())
        _hiding = Start(waitThenHide(delay->DelaySeconds));
    else
        Hide();
}

Routine ChapterLoadingScreen::waitThenHide(float seconds)
{
    co_await Seconds(seconds);
    Hide();
}

void ChapterLoadingScreen::StartLoadingObjects(int totalObjects)
{
    _objectsToInstantiateTotal = _objectsToInstantiateRemaining = totalObjects;
    _objectsToAwakenTotal = _objectstoAwakenRemaining = totalObjects;
    _screenState = ChapterLoadingScreenState::LOADING_OBJECTS;
}

void ChapterLoadingScreen::StartStartingObjects(int totalObjects)
{
    _objectsToAwakenTotal = _objectstoAwakenRemaining = totalObjects;
    _screenState = ChapterLoadingScreenState::STARTING_OBJECTS;
}

float ChapterLoadingScreen::progress() const
{
    const int all = _objectsToInstantiateTotal + _objectsToAwakenTotal;
    const int done = all - _objectsToInstantiateRemaining - _objectstoAwakenRemaining;
    return all == 0 ? 1 : static_cast<float>(done) / static_cast<float>(all);
}

void ChapterLoadingScreen::OnFrame()
{
    if (_screenState == ChapterLoadingScreenState::LOADING_OBJECTS && _objectsToInstantiateRemaining <= 0)
        _screenState = ChapterLoadingScreenState::DONE;
    if (_screenState == ChapterLoadingScreenState::LOADING_OBJECTS ||
        _screenState == ChapterLoadingScreenState::STARTING_OBJECTS)
        LoadingBar->SetProgress(progress());
}

} // namespace tarnwick
