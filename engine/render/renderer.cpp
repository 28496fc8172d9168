#include "engine/render/renderer.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cstddef>
#include <cstring>
#include <set>
#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/render/draw_groups.h"
#include "engine/render/texture.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

constexpr int UnknownClip = -2;  ///< not yet asked for in this frame

/// How pixels lie in memory, and how the graphics card takes them.
struct PixelLayout {
    size_t bytes;
    int kept;
    uint32_t parts, type;
};

PixelLayout LayoutOf(PixelFormat format) {
    switch (format) {
        case PixelFormat::Rgb565:
            return {2, GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5};
        case PixelFormat::Distance:
            return {1, GL_R8, GL_RED, GL_UNSIGNED_BYTE};
        case PixelFormat::Rgba:
            break;
    }
    return {4, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

/// Makes the next mip level of a picture of four bytes a pixel, where it lies. Gives the new size.
Vec2i Halve(std::string& pixels, Vec2i size) {
    const Vec2i half{std::max(size.x / 2, 1), std::max(size.y / 2, 1)};
    const size_t right = size.x > 1 ? 1 : 0, below = size.y > 1 ? static_cast<size_t>(size.x) : 0;
    const auto pixel = [&](size_t index) {
        uint32_t value = 0;
        std::memcpy(&value, pixels.data() + index * 4, 4);
        return value;
    };
    size_t next = 0;
    for (int y = 0; y < half.y; ++y) {
        size_t from = static_cast<size_t>(y) * 2 * static_cast<size_t>(size.x);
        for (int x = 0; x < half.x; ++x, from += 2) {
            const std::array<uint32_t, 4> four{pixel(from), pixel(from + right), pixel(from + below),
                                               pixel(from + right + below)};
            // Two of the four bytes at once, each with room for the sum above it.
            constexpr uint32_t twoBytes = 0x00ff00ff, rounding = 0x00020002;
            uint32_t low = rounding, high = rounding;
            for (const uint32_t one : four) low += one & twoBytes, high += one >> 8 & twoBytes;
            const uint32_t mean = (low >> 2 & twoBytes) | (high >> 2 & twoBytes) << 8;
            std::memcpy(pixels.data() + next++ * 4, &mean, 4);
        }
    }
    return half;
}

constexpr char VertexShader[] = R"(#version 300 es
uniform vec4 view;  // scale and shift from the world to the window
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 edge;
out vec2 place;
out vec4 tint;
flat out vec4 outline;
void main() {
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
    place = uv;
    tint = color;
    outline = edge;
})";

/// Without a graphics card each step costs time for every pixel, so that a shader has no more than its
/// batches need.
std::string FragmentShader(bool hasTexture, bool isPlain) {
    const std::string head = R"(#version 300 es
precision highp float;
in vec2 place;
in vec4 tint;
flat in vec4 outline;  // of a distance field: where its edge lies, how soft it is; then greyness
out vec4 pixel;
uniform sampler2D picture;
void main() {
)";
    if (!hasTexture) return head + "    pixel = tint;\n}";
    if (isPlain) return head + "    pixel = texture(picture, place) * tint;\n}";
    // How far the distance changes from one pixel to the next. Asked of the field itself, it would be nothing
    // in the middle of a thin stroke, which then breaks.
    return head + "    float width = length(vec2(dFdx(place.x), dFdy(place.x))) * " +
           std::to_string(FieldWidth) + ".0 / " + std::to_string(FieldRange) + R"(.0;
    width = min(max(width * 0.7, outline.y), outline.x);  // far from a glyph there is nothing of it
    vec4 found = texture(picture, place);
    if (outline.x > 0.0) found = vec4(smoothstep(outline.x - width, outline.x + width, found.r));
    pixel = found * tint;
    pixel.rgb = mix(pixel.rgb, vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11))), outline.z);
})";
}

/// One triangle that covers the window.
constexpr char WaveVertexShader[] = R"(#version 300 es
out vec2 place;
void main() {
    place = vec2(float(gl_VertexID & 1), float(gl_VertexID >> 1)) * 2.0;
    gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
})";

constexpr char WaveFragmentShader[] = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
uniform vec4 window;  // its lower left corner and its size in the world
uniform vec4 wave;    // centre, radius and strength
in vec2 place;
out vec4 pixel;
void main() {
    vec2 way = window.xy + place * window.zw - wave.xy;
    float far = max(length(way), 0.001), inRing = far - wave.z;
    float push = exp(-inRing * inRing) * wave.w;
    pixel = texture(picture, place - way / far * push / window.zw);
    pixel.rgb *= 1.0 + push * 0.3;
})";

/// Gives back a shader that was compiled, or a program that was linked, or throws with the driver's info log.
uint32_t Accepted(uint32_t made, uint32_t status, decltype(glGetShaderiv)& ask,
                  decltype(glGetShaderInfoLog)& explain) {
    int isSound = 0;
    ask(made, status, &isSound);
    if (isSound) return made;
    char why[1024] = "";
    explain(made, sizeof why, nullptr, why);
    throw std::runtime_error(std::string("A shader can't be compiled or linked: ") + why);
}

uint32_t Compile(uint32_t kind, const char* source) {
    const uint32_t shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    return Accepted(shader, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog);
}

uint32_t Link(const char* vertexSource, const char* fragmentSource) {
    const uint32_t program = glCreateProgram(), vertex = Compile(GL_VERTEX_SHADER, vertexSource),
                   fragment = Compile(GL_FRAGMENT_SHADER, fragmentSource);
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    return Accepted(program, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog);
}

/// As long as it lives, what is drawn goes into a texture, or what is copied comes from one.
class Target {
public:
    Target(uint32_t kind, uint32_t texture) : _kind(kind) {
        glGenFramebuffers(1, &_name);
        glBindFramebuffer(kind, _name);
        glFramebufferTexture2D(kind, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    }
    ~Target() {
        glBindFramebuffer(_kind, 0);
        glDeleteFramebuffers(1, &_name);
    }
    Target(const Target&) = delete;

private:
    const uint32_t _kind;
    uint32_t _name = 0;
};

/// A texture as large as the window, with its pixels in this order.
uint32_t MakePicture(Vec2i pixels, int filter, uint32_t order = GL_RGBA) {
    uint32_t name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    for (const uint32_t kind : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, kind, filter);
    for (const uint32_t axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<int>(order), pixels.x, pixels.y, 0, order, GL_UNSIGNED_BYTE,
                 nullptr);
    return name;
}

/// A still is kept like a window: its pixels in the same order, its rows from top to bottom. Then a driver
/// without a graphics card copies it as it is, and needs no time worth the name.
uint32_t MakeStill(Vec2i pixels) {
    const uint32_t name = MakePicture(pixels, GL_NEAREST, GL_BGRA_EXT);
    {
        const Target target(GL_FRAMEBUFFER, name);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) return name;
    }
    glDeleteTextures(1, &name);
    return MakePicture(pixels, GL_NEAREST);  // every card can draw into this one
}

void CopyUpsideDown(Vec2i pixels) {
    glBlitFramebuffer(0, pixels.y, pixels.x, 0, 0, 0, pixels.x, pixels.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace

Renderer::Renderer(const Camera& camera, DrawOrder& order) : _camera(camera), _order(order) {}

void Renderer::Prepare() {
    glGenVertexArrays(1, &_layout);
    glBindVertexArray(_layout);
    glGenBuffers(1, &_vertices);
    glGenBuffers(1, &_indices);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    const auto attribute = [](uint32_t location, int count, uint32_t type, size_t offset) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, count, type, type != GL_FLOAT, sizeof(Vertex),
                              reinterpret_cast<void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, edge));
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_DITHER);
    int samples = 0;
    glGetIntegerv(GL_SAMPLES, &samples);
    _canCopy = samples == 0;
}

Renderer::~Renderer() {
    if (_layout == 0) return;
    for (const auto& [texture, uploaded] : _textures) glDeleteTextures(1, &uploaded.name);
    for (const Program& program : _programs) glDeleteProgram(program.name);
    glDeleteProgram(_waveProgram);
    glDeleteTextures(1, &_dark.picture);
    glDeleteVertexArrays(1, &_layout);
    glDeleteBuffers(1, &_vertices);
    glDeleteBuffers(1, &_indices);
}

float Renderer::FadeOf(int fade) {
    if (fade < 0) return 1;
    float& known = _fades[static_cast<size_t>(fade)];
    if (known < 0) {
        const DrawOrder::FadeGroup& group = _order.Fades()[static_cast<size_t>(fade)];
        known = std::clamp(group.group->Alpha(), 0.0f, 1.0f) * FadeOf(group.outer);
    }
    return known;
}

int Renderer::ClipOf(int clip) {
    if (clip < 0) return -1;
    int& known = _clips[static_cast<size_t>(clip)];
    if (known != UnknownClip) return known;
    const DrawOrder::ClipArea& area = _order.Clips()[static_cast<size_t>(clip)];
    const SceneObject& object = area.mask->Object();
    const Box own = object.Rect()->LocalBox();
    const Vec2 a = object.ToWorld(own.min), b = object.ToWorld(own.max);
    const Box box{{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
    return known = _list.AddClip(box, ClipOf(area.outer));
}

void Renderer::StartList() {
    _list.Clear(_camera.Visible());
    _fades.assign(_order.Fades().size(), -1);
    _clips.assign(_order.Clips().size(), UnknownClip);
}

void Renderer::AddEntry(const DrawOrder::Entry& entry) {
    Drawable& drawable = *entry.drawable;
    Color color = drawable.GetColor();
    color.a *= FadeOf(entry.fade);
    if (color.a <= 0) return;
    _list.UseClip(ClipOf(entry.clip));
    const Material& material = drawable.GetMaterial();
    if (material.IsPlain()) return drawable.Draw(_list, color);
    _list.UseLook(material.GetFloat("_Grey"), material.GetFloat("_Light") > 0);
    drawable.Draw(_list, color);
    _list.UseLook(0, false);
}

void Renderer::AddStill(Still& still) {
    if (still.isShown || !still.picture) return;
    still.isShown = true;
    if (_canCopy && _ground == 0 && _list.Vertices().empty()) {
        _ground = _textures[still.picture.get()].name;
        return;
    }
    constexpr Box whole{{0, 0}, {1, 1}};
    const Sprite sprite{"still", still.picture.get(), whole, {}, whole, {}, {}};
    _list.UseClip(-1);
    _list.AddSprite(sprite, {}, _camera.Visible(), PackColor({}));
}

const DrawList& Renderer::Collect(Scene& scene) {
    _order.Refresh(scene);
    StartList();
    _ground = 0;
    for (Still& still : _stills) still.isShown = false;
    for (const DrawOrder::Entry& entry : _order.Entries()) {
        if (entry.snapshot < 0) {
            AddEntry(entry);
        } else if (static_cast<size_t>(entry.snapshot) < _stills.size()) {
            AddStill(_stills[static_cast<size_t>(entry.snapshot)]);
        }
    }
    return _list;
}

void Renderer::Fetch(const Texture& texture) {
    if (_layout != 0) Bind(texture);  // before the first picture there is nowhere to keep it
}

void Renderer::Forget(const Texture& texture) {
    const auto found = _textures.find(&texture);
    if (found == _textures.end()) return;
    glDeleteTextures(1, &found->second.name);
    _textures.erase(found);
}

void Renderer::ForgetUnused() {
    std::set<const Texture*> used;
    for (const DrawList::Batch& batch : _list.Batches()) used.insert(batch.texture);
    for (const Still& still : _stills) used.insert(still.picture.get());  // nobody could fetch these anew
    std::erase_if(_textures, [&](const auto& texture) {
        if (used.contains(texture.first)) return false;
        glDeleteTextures(1, &texture.second.name);
        return true;
    });
}

size_t Renderer::TextureBytes() const {
    size_t bytes = 0;
    for (const auto& [texture, uploaded] : _textures) {
        const size_t own = static_cast<size_t>(texture->width) * static_cast<size_t>(texture->height) *
                           LayoutOf(texture->format).bytes;
        bytes += texture->format == PixelFormat::Distance ? own : own * 4 / 3;  // with its mipmaps
    }
    return bytes;
}

void Renderer::Bind(const Texture& texture) {
    Uploaded& uploaded = _textures[&texture];
    const bool isNew = uploaded.name == 0;
    if (isNew) glGenTextures(1, &uploaded.name);
    glBindTexture(GL_TEXTURE_2D, uploaded.name);
    if (uploaded.version == texture.version) return;
    uploaded.version = texture.version;
    const bool isPicture = texture.format != PixelFormat::Distance;
    const PixelLayout layout = LayoutOf(texture.format);
    // In mip levels below an eighth, pictures on the same atlas page would bleed into each other.
    const auto longer = static_cast<uint32_t>(std::max(texture.width, texture.height));
    const int levels = isPicture ? std::min(static_cast<int>(std::bit_width(longer)), 4) : 1;
    // Before the pixels are there: without a graphics card, their memory then serves the next texture.
    if (isNew) glTexStorage2D(GL_TEXTURE_2D, levels, layout.kept, texture.width, texture.height);
    std::string pixels = texture.load ? texture.load() : std::string();
    // A picture that is missing or truncated shows as grey.
    pixels.resize(static_cast<size_t>(texture.width) * static_cast<size_t>(texture.height) * layout.bytes,
                  '\x80');
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    const auto send = [&](int level, Vec2i size) {
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, size.x, size.y, layout.parts, layout.type, pixels.data());
    };
    Vec2i size{texture.width, texture.height};
    send(0, size);
    if (texture.format == PixelFormat::Rgba) {
        // A driver that draws without a graphics card takes many times as long for this.
        for (int level = 1; level < levels; ++level) send(level, size = Halve(pixels, size));
    } else if (isPicture) {
        glGenerateMipmap(GL_TEXTURE_2D);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, isPicture ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

const Renderer::Program& Renderer::ProgramFor(const DrawList::Batch& batch) {
    Program& program = _programs[!batch.texture ? 0 : batch.isPlain ? 1 : 2];
    if (program.name == 0) {
        program.name = Link(VertexShader, FragmentShader(batch.texture, batch.isPlain).c_str());
        program.view = glGetUniformLocation(program.name, "view");
    }
    return program;
}

void Renderer::Send(const DrawList& list, std::span<const DrawList::Batch> batches) {
    if (batches.empty()) return;
    const std::span<const Vertex> vertices = list.Vertices();
    glBindVertexArray(_layout);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    if (vertices.size_bytes() > _vertexRoom) _vertexRoom = vertices.size_bytes() * 2;
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_vertexRoom), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data());
    if (const size_t quads = vertices.size() / 4; quads > _indexedQuads) {
        _indexedQuads = quads * 2;
        std::vector<uint32_t> indices;
        indices.reserve(_indexedQuads * 6);
        for (uint32_t first = 0; first < _indexedQuads * 4; first += 4) {
            for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(first + corner);
        }
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(),
                     GL_STATIC_DRAW);
    }

    const Vec2i pixels = _camera.PixelSize();
    const Box visible = _camera.Visible();
    glViewport(0, 0, pixels.x, pixels.y);
    const Vec2 size = visible.Size(), center = visible.Center();
    const auto toPixel = [&](Vec2 world) {
        return Vec2{(world.x - visible.min.x) / size.x * static_cast<float>(pixels.x),
                    (world.y - visible.min.y) / size.y * static_cast<float>(pixels.y)};
    };
    for (const DrawList::Batch& batch : batches) {
        const Program& program = ProgramFor(batch);
        glUseProgram(program.name);
        glUniform4f(program.view, 2 / size.x, 2 / size.y, -2 * center.x / size.x, -2 * center.y / size.y);
        if (batch.texture) Bind(*batch.texture);
        if (batch.clip >= 0) {
            const Box& clip = list.Clips()[static_cast<size_t>(batch.clip)];
            const Vec2 low = toPixel(clip.min), high = toPixel(clip.max);
            glEnable(GL_SCISSOR_TEST);
            glScissor(static_cast<int>(low.x), static_cast<int>(low.y),
                      std::max(static_cast<int>(high.x - low.x), 0),
                      std::max(static_cast<int>(high.y - low.y), 0));
        } else {
            glDisable(GL_SCISSOR_TEST);
        }
        glDrawElements(GL_TRIANGLES, static_cast<int>(batch.quads * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(size_t{batch.firstQuad} * 6 * 4));
        ++_drawCalls;
    }
    glDisable(GL_SCISSOR_TEST);
}

void Renderer::Show(uint32_t ground) {
    if (ground == 0) {
        glClearColor(0, 0, 0, 1);
        return glClear(GL_COLOR_BUFFER_BIT);
    }
    const Target source(GL_READ_FRAMEBUFFER, ground);
    CopyUpsideDown(_camera.PixelSize());
    ++_drawCalls;
}

void Renderer::ShowDark(const DrawList& list, double now) {
    constexpr double moment = 0.25;
    const Vec2i pixels = _camera.PixelSize();
    const auto batches = std::span(list.Batches()).first(list.DarkBatches());
    const auto shades =
        list.Vertices().subspan(size_t{batches.back().firstQuad} * 4, size_t{batches.back().quads} * 4);
    const bool isSame = _dark.size == pixels && std::ranges::equal(shades, _dark.shades);
    if (isSame && now - _dark.time < moment) return Show(_dark.picture);
    Show(_ground);
    Send(list, batches);
    if (_dark.size != pixels) {
        glDeleteTextures(1, &_dark.picture);
        _dark.picture = MakeStill(pixels);
        _dark.size = pixels;
    }
    _dark.time = now;
    _dark.shades.assign(shades.begin(), shades.end());
    const Target target(GL_DRAW_FRAMEBUFFER, _dark.picture);
    CopyUpsideDown(pixels);
}

void Renderer::SendBent(const DrawList& list) {
    const uint32_t picture = MakePicture(_camera.PixelSize(), GL_LINEAR);
    {
        const Target target(GL_FRAMEBUFFER, picture);
        Show(_ground);
        Send(list);
    }
    if (_waveProgram == 0) _waveProgram = Link(WaveVertexShader, WaveFragmentShader);
    glUseProgram(_waveProgram);
    const DrawList::Wave& wave = list.ScreenWave();
    const Box visible = _camera.Visible();
    glUniform4f(glGetUniformLocation(_waveProgram, "window"), visible.min.x, visible.min.y, visible.Size().x,
                visible.Size().y);
    glUniform4f(glGetUniformLocation(_waveProgram, "wave"), wave.center.x, wave.center.y, wave.radius,
                wave.strength);
    glBindTexture(GL_TEXTURE_2D, picture);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++_drawCalls;
    glDeleteTextures(1, &picture);
}

void Renderer::RefreshStills() {
    const Vec2i pixels = _camera.PixelSize();
    const auto count = static_cast<size_t>(_order.SnapshotCount());
    for (size_t i = count; i < _stills.size(); ++i) {
        if (_stills[i].picture) Forget(*_stills[i].picture);
    }
    _stills.resize(count);
    for (size_t i = 0; i < count; ++i) {
        Still& still = _stills[i];
        StartList();
        for (const DrawOrder::Entry& entry : _order.Entries()) {
            if (entry.snapshot == static_cast<int>(i)) AddEntry(entry);
        }
        const bool fits = still.picture && Vec2i{still.picture->width, still.picture->height} == pixels;
        if (fits && _list == still.content) continue;

        if (!fits) {
            if (still.picture) Forget(*still.picture);
            still.picture = std::make_unique<Texture>(pixels.x, pixels.y, PixelFormat::Rgba, nullptr);
            _textures[still.picture.get()] = {MakeStill(pixels), still.picture->version};
        }
        const uint32_t picture = MakePicture(pixels, GL_NEAREST);
        {
            const Target source(GL_FRAMEBUFFER, picture);
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
            Send(_list);
            const Target target(GL_DRAW_FRAMEBUFFER, _textures[still.picture.get()].name);
            CopyUpsideDown(pixels);
        }
        glDeleteTextures(1, &picture);
        std::swap(still.content, _list);
    }
}

void Renderer::Draw(Scene& scene) {
    if (_layout == 0) Prepare();
    _drawCalls = 0;
    _order.Refresh(scene);
    RefreshStills();
    const DrawList& list = Collect(scene);
    if (list.ScreenWave().strength > 0) return SendBent(list);
    const size_t dark = _canCopy ? list.DarkBatches() : 0;
    if (dark > 0) {
        ShowDark(list, scene.Engine().clock->RealTime());
    } else {
        glDeleteTextures(1, &_dark.picture);
        _dark = {};
        Show(_ground);
    }
    Send(list, std::span(list.Batches()).subspan(dark));
}

Picture Renderer::Read() const {
    const Vec2i size = _camera.PixelSize();
    const size_t row = static_cast<size_t>(size.x) * 4;
    Picture picture{size, std::vector<uint8_t>(row * static_cast<size_t>(size.y))};
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    for (int top = 0, bottom = size.y - 1; top < bottom; ++top, --bottom) {
        const auto at = [&](int y) { return picture.pixels.begin() + static_cast<std::ptrdiff_t>(row) * y; };
        std::swap_ranges(at(top), at(top) + static_cast<std::ptrdiff_t>(row), at(bottom));
    }
    for (size_t alpha = 3; alpha < picture.pixels.size(); alpha += 4) picture.pixels[alpha] = 255;
    return picture;
}

}  // namespace vantrel
