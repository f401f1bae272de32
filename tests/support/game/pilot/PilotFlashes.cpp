#include "tests/support/game/pilot/PilotFlashes.h"
#include "ai/CharacterTracker.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Interface.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "robot/character/FirstPersonMover.h"
#include <algorithm>

namespace tarnwick
{

namespace
{
/// In pixels.
constexpr int cellSize = 8;
constexpr int longestFlash = 20, framesToWatch = 240;
/// Differences of a colour from 0 to 255. A cell changes abruptly by more than `abrupt`, and is back if it is closer to
/// what it was than `alike`.
constexpr int abrupt = 26, alike = 12;
/// In cells.
constexpr int smallestPatch = 100;

bool rides()
{
    const ArenaLiftManager* lift = ArenaLiftManager::Instance();
    return lift && lift->Lift && lift->Lift->IsMoving();
}

/// False in menus and films.
bool isSteering()
{
    const CharacterTracker* everybody = CharacterTracker::Instance();
    const Character* player = everybody ? everybody->GetPlayer() : nullptr;
    const auto* robot = dynamic_cast<const FirstPersonMover*>(player);
    return player && player->IsAlive() && (!robot || robot->IsPlayerInputEnabled());
}

/// Changes whenever players come to see something else.
std::string whatIsShown()
{
    const App& app = App::Current();
    std::string shown = app.World.SceneName() + ToText(static_cast<int>(app.Get<Interface>().Selectables().size()));
    const auto add = [&](const void* one)
    { shown += " " + ToText(static_cast<int64_t>(reinterpret_cast<intptr_t>(one))); };
    add(Camera::Main());
    if (const CharacterTracker* everybody = CharacterTracker::Instance())
        add(everybody->GetPlayer());
    if (const GameFlowManager* game = GameFlowManager::Instance())
        shown += Format(" {0}{1}{2}", game->HasRoundStarted(), game->HasWonRound(), game->HasLostRound());
    if (const LevelManager* levels = LevelManager::Instance())
        shown += levels->GetLastSpawnedLevelID();
    if (const LevelSectionManager* sections = LevelSectionManager::Instance())
        for (const LevelSection* section : app.World.All<LevelSection>())
            if (sections->IsShown(*section))
                add(section);
    return shown;
}
} // namespace

void PilotFlashes::OnInput()
{
    ++_frame;
    if (std::string shown = whatIsShown(); shown != _shown || !isSteering() || rides())
        _shown = std::move(shown), _changedAt = _frame;
    _watches = _frame - _changedAt < framesToWatch;
    if (_watches)
        App::Current().Get<Renderer>().SkipsFrames = false;
    else
        _last.clear();
}

void PilotFlashes::digest(Picture& picture) const
{
    const std::vector<Colour32>& pixels = picture.Screen->Pixels();
    const int width = picture.Screen->Width();
    picture.Mean.resize(static_cast<size_t>(_columns * _rows));
    for (int y = 0; y < _rows; ++y)
        for (int x = 0; x < _columns; ++x)
        {
            int red = 0, green = 0, blue = 0;
            for (int j = 0; j < cellSize; ++j)
                for (int i = 0; i < cellSize; ++i)
                {
                    const Colour32& pixel = pixels[static_cast<size_t>((y * cellSize + j) * width + x * cellSize + i)];
                    red += pixel.R, green += pixel.G, blue += pixel.B;
                }
            constexpr int area = cellSize * cellSize;
            picture.Mean[static_cast<size_t>(y * _columns + x)] = {static_cast<uint8_t>(red / area),
                                                                   static_cast<uint8_t>(green / area),
                                                                   static_cast<uint8_t>(blue / area)};
        }
    picture.Low = picture.High = picture.Mean;
    for (int y = 0; y < _rows; ++y)
        for (int x = 0; x < _columns; ++x)
            for (int j = std::max(0, y - 1); j <= std::min(_rows - 1, y + 1); ++j)
                for (int i = std::max(0, x - 1); i <= std::min(_columns - 1, x + 1); ++i)
                    for (size_t c = 0; c < 3; ++c)
                    {
                        const size_t cell = static_cast<size_t>(y * _columns + x);
                        const uint8_t near = picture.Mean[static_cast<size_t>(j * _columns + i)][c];
                        picture.Low[cell][c] = std::min(picture.Low[cell][c], near);
                        picture.High[cell][c] = std::max(picture.High[cell][c], near);
                    }
}

int PilotFlashes::difference(const Picture& one, size_t cell, const Picture& other, size_t otherCell)
{
    const auto outside = [](const Picture& a, size_t i, const Picture& b, size_t j)
    {
        int most = 0;
        for (size_t c = 0; c < 3; ++c)
            most = std::max({most, a.Mean[i][c] - b.High[j][c], b.Low[j][c] - a.Mean[i][c]});
        return most;
    };
    return std::max(outside(one, cell, other, otherCell), outside(other, otherCell, one, cell));
}

int PilotFlashes::flashAt(size_t cell) const
{
    const auto difference = [&](const Picture& one, const Picture& other)
    { return PilotFlashes::difference(one, cell, other, cell); };
    const size_t now = _last.size() - 1;
    if (difference(_last[now - 1], _last[now]) < abrupt)
        return 0;
    for (size_t frames = 1; frames <= longestFlash && frames < now; ++frames)
    {
        const Picture &first = _last[now - frames], &before = _last[now - frames - 1];
        if (difference(before, first) >= abrupt)
            return difference(before, _last[now]) < alike ? static_cast<int>(frames) : 0;
    }
    return 0;
}

PilotFlashes::Patch PilotFlashes::findLargest(std::vector<int>& flashes) const
{
    Patch largest;
    std::vector<int> open;
    for (int start = 0; start < _columns * _rows; ++start)
    {
        const int frames = std::exchange(flashes[static_cast<size_t>(start)], 0);
        if (frames == 0)
            continue;
        Patch patch{0, frames, _columns, _rows, 0, 0};
        open.push_back(start);
        while (!open.empty())
        {
            const int x = open.back() % _columns, y = open.back() / _columns;
            open.pop_back();
            ++patch.Cells;
            patch.Left = std::min(patch.Left, x), patch.Right = std::max(patch.Right, x);
            patch.Top = std::min(patch.Top, y), patch.Bottom = std::max(patch.Bottom, y);
            for (int j = std::max(0, y - 1); j <= std::min(_rows - 1, y + 1); ++j)
                for (int i = std::max(0, x - 1); i <= std::min(_columns - 1, x + 1); ++i)
                    if (int& next = flashes[static_cast<size_t>(j * _columns + i)];
                        next > 0 && std::abs(next - frames) <= 2)
                        next = 0, open.push_back(j * _columns + i);
        }
        if (patch.Cells > largest.Cells)
            largest = patch;
    }
    return largest;
}

/// True if the camera has neither jumped nor turned fast since before a flash of that length.
bool PilotFlashes::wasCalm(int frames) const
{
    constexpr float farthest = 0.5f, widest = 0.02f; // per frame
    for (size_t i = _last.size() - 1; frames >= 0; --i, --frames)
        if (Distance(_last[i].Eye, _last[i - 1].Eye) > farthest ||
            Distance(_last[i].Ahead, _last[i - 1].Ahead) > widest)
            return false;
    return true;
}

/// True if what appears in the patch was next to it before, such as a pillar that a ride passes closely.
bool PilotFlashes::hasMoved(const Patch& patch) const
{
    constexpr int farthest = 6; // in cells
    constexpr float enough = 0.8f;
    const Picture &first = _last[_last.size() - 1 - static_cast<size_t>(patch.Frames)],
                  &before = _last[_last.size() - 2 - static_cast<size_t>(patch.Frames)];
    const auto isAlikeAfter = [&](int right, int down)
    {
        int all = 0, same = 0;
        for (int y = patch.Top; y <= patch.Bottom; ++y)
            for (int x = patch.Left; x <= patch.Right; ++x)
            {
                const auto cell = static_cast<size_t>(y * _columns + x);
                const int fromX = x - right, fromY = y - down;
                if (difference(before, cell, first, cell) < abrupt || fromX < 0 || fromY < 0 || fromX >= _columns ||
                    fromY >= _rows)
                    continue;
                ++all;
                same += difference(before, static_cast<size_t>(fromY * _columns + fromX), first, cell) < alike;
            }
        return all >= smallestPatch / 2 && static_cast<float>(same) >= enough * static_cast<float>(all);
    };
    for (int right = -farthest; right <= farthest; ++right)
        for (int down = -farthest; down <= farthest; ++down)
            if (isAlikeAfter(right, down))
                return true;
    return false;
}

void PilotFlashes::OnDraw()
{
    if (!_watches)
        return;
    Picture picture{App::Current().Get<Renderer>().ReadPixels(), {}, {}, {}, {}, {}};
    if (!picture.Screen)
        return;
    ++_drawn;
    _columns = picture.Screen->Width() / cellSize, _rows = picture.Screen->Height() / cellSize;
    if (const Camera* camera = Camera::Main())
        picture.Eye = camera->Self().Drawn().Origin, picture.Ahead = camera->Self().Drawn().Z;
    digest(picture);
    _last.push_back(std::move(picture));
    if (_last.size() > longestFlash + 2)
        _last.pop_front();
    if (_last.size() < 3)
        return;
    std::vector<int> flashes(_last.back().Mean.size());
    for (size_t cell = 0; cell < flashes.size(); ++cell)
        flashes[cell] = flashAt(cell);
    const Patch patch = findLargest(flashes);
    if (patch.Cells < smallestPatch || !wasCalm(patch.Frames) || hasMoved(patch))
        return;
    const std::string name = ToText(static_cast<int>(_frame) + 1000000).substr(1);
    const LevelManager* levels = LevelManager::Instance();
    _found.push_back(
        Format("A patch of {0} by {1} pixels changes for {2} frames and is back: frame {3}, second {4}, {5}.",
               (patch.Right - patch.Left + 1) * cellSize, (patch.Bottom - patch.Top + 1) * cellSize, patch.Frames, name,
               static_cast<int>(Time().UnscaledNow), levels ? levels->GetLastSpawnedLevelID() : "no level"));
    if (!_folder.empty())
        save(patch, name);
}

/// Saves the four pictures, and marks the patch.
void PilotFlashes::save(const Patch& patch, const std::string& name) const
{
    const size_t now = _last.size() - 1, first = now - static_cast<size_t>(patch.Frames);
    const int width = _last[now].Screen->Width(), height = _last[now].Screen->Height();
    const int left = patch.Left * cellSize, right = (patch.Right + 1) * cellSize - 1, top = patch.Top * cellSize,
              bottom = (patch.Bottom + 1) * cellSize - 1;
    std::vector<Colour32> strip;
    for (int y = 0; y < height; ++y)
        for (const size_t one : {first - 1, first, now - 1, now})
            for (int x = 0; x < width; ++x)
            {
                const bool isMark = x >= left && x <= right && y >= top && y <= bottom &&
                                    (x == left || x == right || y == top || y == bottom);
                strip.push_back(isMark ? Colour32{255, 0, 255, 255} : _last[one].Screen->Pixel(x, y));
                strip.back().A = 255;
            }
    Texture::Make(4 * width, height, strip.data())->WritePng(_folder + "/flash-" + name + ".png");
}

std::string PilotFlashes::Report() const
{
    return Format("The pilot looked at {0} of {1} frames and saw {2} flashes.", static_cast<int>(_drawn),
                  static_cast<int>(_frame), static_cast<int>(_found.size()));
}

} // namespace tarnwick
