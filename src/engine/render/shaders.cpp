#include "engine/render/shaders.h"

#include "engine/log.h"
#include "engine/render/painter.h"

#include <epoxy/gl.h>

namespace tidewake {

namespace {

const char* const VERTEX = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in uvec4 more; // kind, size of the texture, level in two bytes
uniform vec4 placement; // the view's middle and half size
uniform vec2 turn;      // cosine and sine of the camera's rotation
out highp vec2 at;
out mediump vec4 tint;
flat out mediump uint kind;
flat out highp float size;
void main() {
    vec2 p = position - placement.xy;
    gl_Position = vec4(vec2(turn.x * p.x + turn.y * p.y, turn.x * p.y - turn.y * p.x) / placement.zw, 1. - float(more.z + 256u * more.w) / 32768., 1.);
    at = vec2(uv.x, 1. - uv.y); // textures keep their rows from the top
    tint = color;
    kind = more.x;
    size = float(more.y) / 32.;
})";

const char* const HEAD = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
uniform sampler2D font;
in highp vec2 at;
in mediump vec4 tint;
flat in mediump uint kind;
flat in highp float size; // mipmap level; the CPU computes it, because the shader would take far longer
out vec4 result;
)";

const char* const SPRITE = R"(void main() { result = textureLod(picture, at, size) * tint; })";

const char* const PLAIN = R"(void main() { result = tint; })";

// Pixels with an alpha below 0.5 don't belong to the mask.
const char* const MASK = R"(void main() {
    vec4 color = textureLod(picture, at, size);
    if (color.a < .5) discard;
    result = color * tint;
})";

const char* const GRAY = R"(void main() {
    vec4 color = textureLod(picture, at, size) * tint;
    result = vec4(vec3(dot(color.rgb, vec3(.299, .587, .114))), color.a);
})";

const char* const OPAQUE = R"(void main() { result = vec4(textureLod(picture, at, size).rgb, 1.) * tint; })";

const char* const SILHOUETTE = R"(void main() { result = textureLod(picture, at, size).a * tint; })";

// Draws glyphs from distance fields, which have 64 pixels per em and distances up to 13. Kind 0 draws the outline, 1
// the face.
const char* const TEXT = R"(
const float reach = 13., outline = 5.76, drop = 3.2; // font texels: 0.09 and 0.05 em
float d(vec2 p) { return (texture(font, p).r * 255. - 128.) / 128. * reach; }
void main() {
    vec2 side = vec2(textureSize(font, 0));
    vec2 dx = dFdx(at) * side, dy = dFdy(at) * side;
    float px = max(sqrt(.5 * (dot(dx, dx) + dot(dy, dy))), .001);
    float inside = d(at);
    float face = clamp(inside / px + .5, 0., 1.);
    if (kind == 1u) { result = tint * face; return; }
    float rim = clamp((max(inside, d(at - vec2(0., drop) / side)) + max(outline, px)) / px + .5, 0., 1.);
    result = tint * (max(rim - face, 0.) / max(1. - tint.a * face, .004));
})";

uint32_t Compile(GLenum type, const char* head, const char* body) {
    uint32_t shader = glCreateShader(type);
    const char* texts[] = {head, body};
    glShaderSource(shader, 2, texts, nullptr);
    glCompileShader(shader);
    int good = 1;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char text[1024] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        LogError(std::string("A shader does not compile: ") + text);
    }
    return shader;
}

}

Shaders& Shaders::Get() {
    static auto* shaders = new Shaders; // never freed, like the graphics context
    return *shaders;
}

Shaders::Shaders() {
    glGenVertexArrays(1, &_vertexArray);
    glGenBuffers(1, &_vertexBuffer);
    glGenBuffers(1, &_indexBuffer);
    const uint8_t white[] = {255, 255, 255, 255};
    glGenTextures(1, &_white);
    glBindTexture(GL_TEXTURE_2D, _white);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    for (int i = 0; i < int(ShaderKind::COUNT); ++i) {
        uint32_t program = Build(ShaderKind(i));
        _programs[size_t(i)] = {program, glGetUniformLocation(program, "placement"),
                                glGetUniformLocation(program, "turn")};
    }
}

uint32_t Shaders::Build(ShaderKind kind) {
    const char* const bodies[] = {SPRITE, PLAIN, MASK, GRAY, OPAQUE, SILHOUETTE, TEXT};
    uint32_t program = glCreateProgram();
    uint32_t vertex = Compile(GL_VERTEX_SHADER, VERTEX, "");
    uint32_t fragment = Compile(GL_FRAGMENT_SHADER, HEAD, bodies[size_t(kind)]);
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    glUseProgram(program);
    glUniform1i(glGetUniformLocation(program, "picture"), 0);
    glUniform1i(glGetUniformLocation(program, "font"), 1);
    return program;
}

void Shaders::Clear(Color color) {
    UseMask({});
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(GL_TRUE); // otherwise glClear would skip the depth buffer
    glStencilMask(0xFF);
    glClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Shaders::Upload(const void* vertices, size_t vertexBytes, const void* indices, size_t indexBytes, int stride) {
    glBindVertexArray(_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertexBytes), vertices, GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indexBytes), indices, GL_STREAM_DRAW);
    if (_stride == stride) return;
    _stride = stride;
    auto offset = [](size_t bytes) { return reinterpret_cast<const void*>(bytes); };
    for (uint32_t i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, stride, offset(0));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, stride, offset(8));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride, offset(16));
    glVertexAttribIPointer(3, 4, GL_UNSIGNED_BYTE, stride, offset(20));
}

void Shaders::Use(ShaderKind kind, const View& view) {
    const Program& program = _programs[size_t(kind)];
    glUseProgram(program.Handle);
    glUniform4f(program.Placement, view.Center.X, view.Center.Y, view.HalfSize.X,
                view.TopDown ? -view.HalfSize.Y : view.HalfSize.Y);
    glUniform2f(program.Turn, std::cos(view.Rotation * DEGREES), std::sin(view.Rotation * DEGREES));
}

void Shaders::BindTexture(int unit, uint32_t handle) {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, handle ? handle : _white);
    glActiveTexture(GL_TEXTURE0);
}

void Shaders::DrawTriangles(size_t firstIndex, size_t count) {
    glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<const void*>(firstIndex * 4));
}

void Shaders::Place(Rect pixels) {
    glEnable(GL_SCISSOR_TEST);
    glScissor(int(pixels.X), int(pixels.Y), int(pixels.Width), int(pixels.Height));
    glViewport(int(pixels.X), int(pixels.Y), int(pixels.Width), int(pixels.Height));
}

void Shaders::BeginSolid() {
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LESS);
    glDepthMask(GL_TRUE);
}

void Shaders::EndSolid() {
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Shaders::UseMask(const StencilState& stencil) {
    if (stencil == _mask) return;
    _mask = stencil;
    if (!stencil.Id) return glDisable(GL_STENCIL_TEST);
    glEnable(GL_STENCIL_TEST);
    glStencilMask(stencil.IsMask() ? 0xFF : 0);
    // Write a mask to the stencil buffer even where another shape covers it, since the mask's content may lie in front
    // of that shape.
    switch (stencil.Does) {
    case StencilState::Role::Mask:
        glStencilFunc(GL_ALWAYS, stencil.Id, 0xFF);
        return glStencilOp(GL_KEEP, GL_REPLACE, GL_REPLACE);
    case StencilState::Role::NestedMask: // its id is that of its parent plus one
        glStencilFunc(GL_EQUAL, stencil.Parent, 0xFF);
        return glStencilOp(GL_KEEP, GL_INCR, GL_INCR);
    case StencilState::Role::Off:
    case StencilState::Role::Content: // content of a mask with an even id also appears in its nested mask
        glStencilFunc(GL_EQUAL, stencil.Id, stencil.Id & 1 ? 0xFF : 0xFE);
        return glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    }
}

void Shaders::ClearMasks() {
    UseMask({});
    glStencilMask(0xFF);
    glClear(GL_STENCIL_BUFFER_BIT);
}

}
