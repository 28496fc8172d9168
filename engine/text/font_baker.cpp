#include "engine/text/font_baker.h"

#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <set>
#include <span>

#include "engine/text/glyph_fields.h"
#include "engine/text/skyline_packer.h"
#include "engine/text/utf8.h"

namespace vantrel {

namespace {

hb_face_t* OpenFace(std::string_view font) {
    hb_blob_t* blob = hb_blob_create(font.data(), static_cast<unsigned>(font.size()), HB_MEMORY_MODE_READONLY,
                                     nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    hb_blob_destroy(blob);  // the face keeps it
    return face;
}

/// Some characters in a row share a glyph of their own, such as "fi": adds those that the given glyphs can
/// become.
void AddLigatures(std::string_view font, std::set<uint32_t>& indices) {
    hb_face_t* face = OpenFace(font);
    hb_set_t *lookups = hb_set_create(), *glyphs = hb_set_create();
    constexpr hb_tag_t Features[] = {HB_TAG('l', 'i', 'g', 'a'), HB_TAG('c', 'l', 'i', 'g'),
                                     HB_TAG('c', 'a', 'l', 't'), HB_TAG('c', 'c', 'm', 'p'), HB_TAG_NONE};
    hb_ot_layout_collect_lookups(face, HB_OT_TAG_GSUB, nullptr, nullptr, Features, lookups);
    for (const uint32_t index : indices) hb_set_add(glyphs, index);
    hb_ot_layout_lookups_substitute_closure(face, lookups, glyphs);
    for (hb_codepoint_t glyph = HB_SET_VALUE_INVALID; hb_set_next(glyphs, &glyph);) indices.insert(glyph);
    hb_set_destroy(glyphs);
    hb_set_destroy(lookups);
    hb_face_destroy(face);
}

std::string WithoutOutlines(std::string_view font) {
    hb_face_t *whole = OpenFace(font), *light = hb_face_builder_create();
    hb_tag_t tags[64];
    unsigned count = 64;
    hb_face_get_table_tags(whole, 0, &count, tags);
    for (const hb_tag_t tag : std::span(tags, count)) {
        if (tag == HB_TAG('g', 'l', 'y', 'f') || tag == HB_TAG('C', 'F', 'F', ' ')) continue;
        hb_blob_t* table = hb_face_reference_table(whole, tag);
        hb_face_builder_add_table(light, tag, table);
        hb_blob_destroy(table);
    }
    hb_blob_t* file = hb_face_reference_blob(light);
    const std::string bytes(hb_blob_get_data(file, nullptr), hb_blob_get_length(file));
    hb_blob_destroy(file);
    hb_face_destroy(light);
    hb_face_destroy(whole);
    return bytes;
}

}  // namespace

std::optional<BakedFont> BakeFont(std::string_view font, std::string_view characters, std::string* error) {
    BakedFont baked;
    FontFile& file = baked.file;
    const GlyphFields fields(font);
    if (!fields.IsOpen()) {
        if (error) *error = "this is no font";
        return std::nullopt;
    }
    file.ascent = fields.Ascent();
    file.descent = fields.Descent();
    file.spacing = WithoutOutlines(font);

    std::set<uint32_t> indices{0};
    for (std::string_view rest = characters; !rest.empty();)
        indices.insert(fields.IndexOf(NextCharacter(rest)));
    AddLigatures(font, indices);
    std::vector<std::pair<uint32_t, GlyphFields::Field>> made;
    for (const uint32_t index : indices) made.emplace_back(index, fields.Make(index));
    std::ranges::sort(made, [](const auto& a, const auto& b) { return a.second.height > b.second.height; });

    file.width = FieldWidth;
    SkylinePacker packer(file.width, 4096);
    std::vector<Vec2i> places;
    for (const auto& [index, field] : made) {
        const auto place = packer.Place(field.width + 1, field.height + 1);
        if (!place) {
            if (error) *error = "too many characters for one page";
            return std::nullopt;
        }
        places.push_back(*place);
    }
    file.height = std::max(packer.Height(), 1);
    baked.distances.resize(static_cast<size_t>(file.width) * static_cast<size_t>(file.height));
    const float across = 1 / static_cast<float>(file.width), down = 1 / static_cast<float>(file.height);
    for (size_t i = 0; i < made.size(); ++i) {
        const auto& [index, field] = made[i];
        FontGlyph& glyph = file.glyphs.emplace_back();
        glyph.index = index;
        if (field.distances.empty()) continue;
        const auto [x, y] = places[i];
        for (int row = 0; row < field.height; ++row) {
            std::copy_n(field.distances.begin() + row * field.width, field.width,
                        baked.distances.begin() + (y + row) * file.width + x);
        }
        glyph.place = {field.left, field.bottom, field.right, field.top};
        glyph.uv = {static_cast<float>(x) * across, static_cast<float>(y) * down,
                    static_cast<float>(x + field.width) * across,
                    static_cast<float>(y + field.height) * down};
    }
    return baked;
}

}  // namespace vantrel
