#include "engine/ui/Atlas.h"

namespace tarnwick
{

namespace
{
constexpr int smallest = 512, largest = 2048;
constexpr int gap = 1; // keeps neighbours out of one another when they are scaled
} // namespace

Atlas::Atlas()
{
    clear(smallest);
    _page = Texture::Make(_size, _size, _pixels.data());
    _page->Repeats = false;
}

void Atlas::clear(int size)
{
    _size = size;
    _pixels.assign(static_cast<size_t>(size) * static_cast<size_t>(size), Colour32{255, 255, 255, 0});
    _shelves.clear();
    _letters.clear();
    _sprites.clear();
    _fonts.clear();
    _bottom = 0;
    _isFull = false;
    _white = add(4, 4, std::vector<Colour32>(16, Colour32{255, 255, 255, 255}));
    // Its middle, so that no edge is ever seen.
    _white.Uv = {_white.Uv.X + _white.Uv.Width / 2, _white.Uv.Y + _white.Uv.Height / 2, 0, 0};
}

Atlas::Region Atlas::add(int width, int height, std::vector<Colour32> pixels)
{
    _changed = true;
    Shelf* best = nullptr;
    for (Shelf& shelf : _shelves)
        if (shelf.Height >= height && shelf.Height <= height + height / 4 + 2 && shelf.X + width + gap <= _size &&
            (!best || shelf.Height < best->Height))
            best = &shelf;
    if (!best)
    {
        if (width + gap > _size || _bottom + height + gap > _size)
        {
            _isFull = true;
            return {};
        }
        best = &_shelves.emplace_back(Shelf{_bottom, height, gap});
        _bottom += height + gap;
    }
    int x = best->X, y = best->Y;
    best->X += width + gap;
    for (int row = 0; row < height; ++row)
        std::copy_n(pixels.begin() + row * width, width, _pixels.begin() + (y + row) * _size + x);
    float pixel = 1.0f / static_cast<float>(_size);
    auto part = [&](int count) { return static_cast<float>(count) * pixel; };
    return {{part(x), part(y), part(width), part(height)}, width, height};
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
            place->second = add(picture.Width, picture.Height, std::move(coloured));
            place->second.Left = picture.Left, place->second.Top = picture.Top;
        }
    }
    return place->second;
}

const Atlas::Region& Atlas::Picture(const std::shared_ptr<Sprite>& sprite, int width, int height)
{
    auto& [kept, sizes] = _sprites[sprite.get()];
    kept = sprite;
    for (const Drawn& drawn : sizes)
        if (drawn.Width == width && drawn.Height == height)
            return drawn.At;
    return sizes.emplace_back(Drawn{width, height, add(width, height, sprite->Paint(width, height))}).At;
}

bool Atlas::Finish()
{
    if (_isFull)
    {
        clear(std::min(_size * 2, largest));
        return false;
    }
    if (!_changed)
        return true;
    _changed = false;
    _page->SetPixels(_size, _size, _pixels.data());
    return true;
}

} // namespace tarnwick
