#include "engine/ui/Atlas.h"

namespace tarnwick
{

namespace
{
constexpr int across = 2048;
/// The texture starts small, because its memory is needed twice: here and on the graphics side. If it is full again
/// within `fewRounds`, it is too small for this screen and grows to `mostDown`.
constexpr int leastDown = 1024, mostDown = 2048, fewRounds = 600;
constexpr int gap = 1; // keeps neighbours from bleeding into each other when they are scaled
constexpr Colour32 clear{255, 255, 255, 0};
/// The first write to fresh memory costs far more than later ones. This many rows are therefore prepared ahead, a few
/// in each round.
constexpr int rowsAhead = 512, rowsARound = 16;
/// Once a round has painted this many pixels, a sprite that already has a picture of about the right size waits for a
/// sharper one.
constexpr int pixelsARound = 25'000;
} // namespace

Atlas::Atlas() : _madeRoomAt(-fewRounds), _sheet(std::make_shared<Sheet>(across, leastDown)), _page(_sheet)
{
    begin(leastDown);
}

void Atlas::begin(int down)
{
    if (_sheet->Down != down)
        _page = _sheet = std::make_shared<Sheet>(std::move(*_sheet), down);
    _shelves.clear();
    _bottom = 0;
    _white = add(4, 4, std::vector<Colour32>(16, Colour32{255, 255, 255, 255}).data());
    // Uses the centre, so that no edge is ever visible.
    _white.Uv = {_white.Uv.X + _white.Uv.Width / 2, _white.Uv.Y + _white.Uv.Height / 2, 0, 0};
}

Atlas::Region Atlas::add(int width, int height, const Colour32* pixels)
{
    Shelf* best = nullptr;
    for (Shelf& shelf : _shelves)
        if (shelf.Height >= height && shelf.Height <= height + height / 4 + 2 && shelf.X + width + gap <= across &&
            (!best || shelf.Height < best->Height))
            best = &shelf;
    if (!best)
    {
        if (width + 2 * gap > across || _bottom + height + gap > _sheet->Down)
        {
            _isFull = true;
            return {};
        }
        best = &_shelves.emplace_back(Shelf{_bottom, height, gap});
        _sheet->Fill(_bottom, height + gap, clear); // old pictures may still be there
        _bottom += height + gap;
        _fresh = std::max(_fresh, _bottom);
    }
    const int x = best->X, y = best->Y;
    best->X += width + gap;
    _sheet->Write(x, y, width, height, pixels);
    const float right = 1.0f / across, below = 1.0f / static_cast<float>(_sheet->Down);
    return {{static_cast<float>(x) * right, static_cast<float>(y) * below, static_cast<float>(width) * right,
             static_cast<float>(height) * below},
            width,
            height};
}

/// Keeps everything that was requested in this round. Of the rest, it keeps the most recently used, as far as copying
/// them takes little time.
void Atlas::makeRoom()
{
    struct Kept
    {
        Region* At;
        std::vector<Colour32> Pixels;
    };
    std::vector<Kept> kept;
    for (auto& [key, letter] : _letters)
        kept.push_back({&letter});
    for (auto& [key, sprite] : _sprites)
        for (Drawn& drawn : sprite.second)
            kept.push_back({&drawn.At});
    for (Kept& one : kept)
        if (one.At->Width == 0) // an empty picture, or one that found no room
            one.At->Seen = 0;
    std::ranges::sort(kept, std::greater(), [](const Kept& one) { return one.At->Seen; });
    int64_t room = static_cast<int64_t>(across) * _sheet->Down / 16;
    for (Kept& one : kept)
    {
        if (one.At->Seen == 0)
            break;
        room -= static_cast<int64_t>(one.At->Width + gap) * (one.At->Height + gap);
        if (one.At->Seen < _round && room < 0)
        {
            one.At->Seen = 0;
            continue;
        }
        const int x = RoundToInt(one.At->Uv.X * across),
                  y = RoundToInt(one.At->Uv.Y * static_cast<float>(_sheet->Down));
        one.Pixels.reserve(static_cast<size_t>(one.At->Width) * one.At->Height);
        for (int row = 0; row < one.At->Height; ++row)
            one.Pixels.insert(one.Pixels.end(), _sheet->Row(y + row) + x, _sheet->Row(y + row) + x + one.At->Width);
    }
    std::erase_if(kept, [](const Kept& one) { return one.At->Seen == 0; });
    // The tallest first, because that fills the shelves best.
    std::ranges::sort(kept, std::greater(), [](const Kept& one) { return one.At->Height; });

    begin(_round < _madeRoomAt + fewRounds ? mostDown : _sheet->Down);
    _madeRoomAt = _round;
    _isFull = false;
    for (Kept& one : kept)
    {
        Region moved = add(one.At->Width, one.At->Height, one.Pixels.data());
        one.At->Uv = moved.Uv;
        one.At->Seen = moved.Width > 0 ? one.At->Seen : 0;
    }
    std::erase_if(_letters, [](const auto& letter) { return letter.second.Seen == 0; });
    for (auto& [key, sprite] : _sprites)
        std::erase_if(sprite.second, [](const Drawn& drawn) { return drawn.At.Seen == 0; });
    std::erase_if(_sprites, [](const auto& sprite) { return sprite.second.second.empty(); });
    _isFull = false;
    _hasMoved = true;
}

const Atlas::Region& Atlas::Letter(const std::shared_ptr<Font>& font, const Font::Letter& letter, float pixels,
                                   float outline)
{
    auto [known, isNewFont] = _fonts.try_emplace(font.get(), _fonts.size(), font);
    uint64_t key = known->second.first << 52 | static_cast<uint64_t>(letter.File) << 48 |
                   static_cast<uint64_t>(letter.Glyph) << 28 | static_cast<uint64_t>(pixels * 4) << 10 |
                   std::min<uint64_t>(static_cast<uint64_t>(outline * 4), 1023);
    auto [place, isNew] = _letters.try_emplace(key);
    if (isNew)
    {
        Font::Picture picture = font->Paint(letter, pixels, outline);
        if (picture.Width > 0)
        {
            std::vector<Colour32> coloured;
            coloured.reserve(picture.Cover.size());
            for (uint8_t cover : picture.Cover)
                coloured.push_back({255, 255, 255, cover});
            place->second = add(picture.Width, picture.Height, coloured.data());
            place->second.Left = picture.Left, place->second.Top = picture.Top;
        }
    }
    place->second.Seen = _round;
    return place->second;
}

namespace
{
bool isNear(int size, int wanted) { return size * 2 >= wanted && size <= wanted * 2; }
} // namespace

const Atlas::Region& Atlas::Picture(const std::shared_ptr<Sprite>& sprite, int width, int height, bool isSteady)
{
    auto& [kept, sizes] = _sprites[sprite.get()];
    kept = sprite;
    auto found =
        std::ranges::find_if(sizes, [&](const Drawn& drawn) { return drawn.Width == width && drawn.Height == height; });
    if (found == sizes.end() && (!isSteady || _painted > pixelsARound))
        found = std::ranges::find_if(sizes, [&](const Drawn& drawn)
                                     { return isNear(drawn.Width, width) && isNear(drawn.Height, height); });
    if (found == sizes.end())
    {
        _painted += width * height;
        sizes.push_back({width, height, add(width, height, sprite->Paint(width, height).data())});
        found = sizes.end() - 1;
    }
    found->At.Seen = _round;
    return found->At;
}

bool Atlas::Finish()
{
    if (_isFull)
        makeRoom();
    else if (const int rows = std::min(rowsARound, std::min(_bottom + rowsAhead, _sheet->Down) - _fresh); rows > 0)
    {
        _sheet->Fill(_fresh, rows, clear);
        _fresh += rows;
    }
    ++_round;
    _painted = 0;
    return !std::exchange(_hasMoved, false);
}

} // namespace tarnwick
