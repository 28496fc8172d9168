#include "content/packer/atlas.h"

#include <algorithm>

#include "engine/bundles/bundle_writer.h"
#include "engine/text/skyline_packer.h"

namespace vantrel {

namespace {

constexpr int PageWidth = 2048;
/// A driver that draws without a graphics card compiles its shaders anew for textures whose height is a power
/// of two, and for each mix of both kinds. A page of another height spares the player dozens of such pauses.
constexpr int MostPageHeight = 2040;
/// Against texture bleeding. Small icons are drawn from the mip level of an eighth of the page's size, where
/// so many pixels have become one. Pictures begin where such a one does, and their outermost pixels are
/// repeated as far as it reaches.
constexpr int Padding = 8;

/// What a picture takes up on the page, in one direction.
int RoomFor(int size) {
    const int reach = size + Padding / 2;  // half a large pixel more: neighbours are mixed
    return Padding + (reach + Padding - 1) / Padding * Padding;
}

struct Page {
    struct Place {
        const std::string* name;
        const Art* art;
        Vec2i corner;
    };
    int width;
    SkylinePacker packer;
    std::vector<Place> places;
};

void Write(BundleWriter& bundle, const Page& page) {
    const int height = page.packer.Height();
    std::string pixels(static_cast<size_t>(page.width) * static_cast<size_t>(height) * 4, '\0');
    const uint32_t number = static_cast<uint32_t>(bundle.Contents().pictures.size());
    for (const auto& [name, art, corner] : page.places) {
        for (int y = -Padding; y < RoomFor(art->height) - Padding; ++y) {
            for (int x = -Padding; x < RoomFor(art->width) - Padding; ++x) {
                const int fromX = std::clamp(x, 0, art->width - 1), fromY = std::clamp(y, 0, art->height - 1);
                std::copy_n(
                    art->pixels.begin() + (fromY * art->width + fromX) * 4, 4,
                    pixels.begin() + ((corner.y + Padding + y) * page.width + corner.x + Padding + x) * 4);
            }
        }
        const auto across = [&, corner = corner](int x) {
            return static_cast<float>(corner.x + Padding + x) / static_cast<float>(page.width);
        };
        const auto down = [&, corner = corner](int y) {
            return static_cast<float>(corner.y + Padding + y) / static_cast<float>(height);
        };
        bundle.AddSprite({*name,
                          number,
                          {across(0), down(0), across(art->width), down(art->height)},
                          art->size,
                          art->visible,
                          art->border});
    }
    bundle.AddPicture(page.width, height, pixels);
}

}  // namespace

void AddAtlas(BundleWriter& bundle, const std::map<std::string, Art>& arts) {
    std::vector<const std::pair<const std::string, Art>*> sorted;
    for (const auto& art : arts) sorted.push_back(&art);
    std::ranges::stable_sort(sorted, [](auto* a, auto* b) { return a->second.height > b->second.height; });

    std::vector<Page> pages;
    for (const auto* entry : sorted) {
        const std::string& name = entry->first;
        const Art& art = entry->second;
        const int width = RoomFor(art.width), height = RoomFor(art.height);
        const bool isLarge = art.width > PageWidth / 2 && art.height > MostPageHeight / 4;
        if (isLarge || height > MostPageHeight) {
            Page own{width, SkylinePacker(width, height), {}};
            own.places.push_back({&name, &art, *own.packer.Place(width, height)});
            Write(bundle, own);
            continue;
        }
        const auto tryPage = [&](Page& page) {
            const auto corner = page.packer.Place(width, height);
            if (corner) page.places.push_back({&name, &art, *corner});
            return corner.has_value();
        };
        if (!std::ranges::any_of(pages, tryPage)) {
            tryPage(pages.emplace_back(Page{PageWidth, SkylinePacker(PageWidth, MostPageHeight), {}}));
        }
    }
    for (const Page& page : pages) Write(bundle, page);
}

}  // namespace vantrel
