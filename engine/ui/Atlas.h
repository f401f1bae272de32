#pragma once
#include "engine/render/Texture.h"
#include "engine/ui/Font.h"
#include "engine/ui/Sprite.h"
#include <unordered_map>

namespace tarnwick
{

/// One texture for all letters and recipes in use, so that a whole interface is drawn in a few calls. Each is drawn
/// when it is first needed, at the size it is seen in. When everything is full it begins anew.
class Atlas
{
public:
    Atlas();
    /// In each direction; larger ones would leave no room for the rest, or never fit.
    static constexpr int LargestPicture = 1000;

    struct Region
    {
        Rect Uv;
        int Width = 0, Height = 0;
        /// Of letters: the upper left corner from the pen, in pixels, y up.
        int Left = 0, Top = 0;
    };
    const Region& White() const { return _white; }
    const Region& Letter(const std::shared_ptr<Font>& font, const Font::Letter& letter, float pixels, float outline);
    const Region& Picture(const std::shared_ptr<Sprite>& sprite, int width, int height);

    const std::shared_ptr<Texture>& Page() const { return _page; }
    /// Shows what was added. False when it had to begin anew: everything must be drawn once more.
    bool Finish();

private:
    struct Shelf
    {
        int Y, Height, X;
    };
    Region add(int width, int height, std::vector<Colour32> pixels);
    void clear(int size);

    int _size = 0;
    std::vector<Colour32> _pixels;
    std::vector<Shelf> _shelves;
    int _bottom = 0;
    bool _changed = true, _isFull = false;
    Region _white;
    std::shared_ptr<Texture> _page;
    std::unordered_map<uint64_t, Region> _letters;
    std::unordered_map<const Font*, std::pair<uint64_t, std::shared_ptr<Font>>> _fonts;
    struct Drawn
    {
        int Width, Height;
        Region At;
    };
    std::unordered_map<const Sprite*, std::pair<std::shared_ptr<Sprite>, std::vector<Drawn>>> _sprites;
};

} // namespace tarnwick
