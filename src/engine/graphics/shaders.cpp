/*
 * Builds programs from one vertex and one fragment source, in which feature bits switch parts on
 * through #defines, and hands them their uniforms. Use looks a program up in a table indexed by
 * those bits, makes it when its handle is still 0 and remembers it as current. Both Set methods
 * write to that current program, so Use has to come first. The sources reckon with premultiplied
 * colours, which is why fading multiplies all four channels.
 */
#include "engine/graphics/shaders.h"

#include <stdexcept>
#include <string>

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include "engine/app/frame_diary.h"

namespace engine {

namespace {

constexpr const char* k_vertexShader = R"(
layout(location = 0) in highp vec2 a_position;
layout(location = 1) in highp vec2 a_uv;
layout(location = 2) in vec4 a_color;
layout(location = 3) in vec2 a_edge;  // where a letter's outline lies in its distances, and how wide it fades
uniform highp vec4 u_view;            // scale and origin
out highp vec2 v_uv;
SHADING out vec4 v_color;
#ifdef TEXT
out vec2 v_edge;
#endif
#ifdef MASK
uniform highp vec4 u_maskMatrix;
uniform highp vec2 u_maskOrigin;
out highp vec2 v_mask;
#endif

void main() {
    v_uv = a_uv;
    v_color = a_color;
#ifdef TEXT
    float slope = 1.0 / max(a_edge.y, 0.002);
    v_edge = vec2(slope, 0.5 - a_edge.x * slope);
#endif
#ifdef MASK
    v_mask = u_maskMatrix.xy * a_position.x + u_maskMatrix.zw * a_position.y + u_maskOrigin;
#endif
    gl_Position = vec4(a_position * u_view.xy + u_view.zw, 0.0, 1.0);
}
)";

// The 13 blur weights add up to 1 (0.16 + 4 * 0.12 + 4 * 0.06 + 4 * 0.03), so blurring keeps the
// brightness; text takes its own branch and ignores blur. The tint lifts greys by 0.4 of the
// opacity: opaque black becomes 40% of the tint and white all of it, and since grey never exceeds
// the opacity, the colour stays premultiplied. Beyond the mask's rectangle the opacity is 0, which
// hides the picture, or shows it fully when u_maskOutside is 1.
constexpr const char* k_fragmentShader = R"(
uniform sampler2D u_picture;
in highp vec2 v_uv;
SHADING in vec4 v_color;
out vec4 o_color;
#ifdef TEXT
in vec2 v_edge;
#endif
#ifdef TINT
uniform float u_greyscale;
uniform vec4 u_tint;
#endif
#ifdef BLUR
uniform highp vec2 u_blurStep;
uniform highp vec4 u_limits;
vec4 Tap(highp vec2 offset) { return texture(u_picture, clamp(v_uv + offset * u_blurStep, u_limits.xy, u_limits.zw)); }
#endif
#ifdef MASK
uniform sampler2D u_mask;
uniform highp vec4 u_maskUv;
uniform float u_maskOutside;
in highp vec2 v_mask;
#endif

void main() {
#if defined(TEXT)
    vec4 color = v_color * clamp(texture(u_picture, v_uv).r * v_edge.x + v_edge.y, 0.0, 1.0);
#elif defined(BLUR)
    vec4 color = 0.16 * Tap(vec2(0.0));
    color += 0.12 * (Tap(vec2(0.5, 0.0)) + Tap(vec2(-0.5, 0.0)) + Tap(vec2(0.0, 0.5)) + Tap(vec2(0.0, -0.5)));
    color += 0.06 * (Tap(vec2(0.7, 0.7)) + Tap(vec2(-0.7, 0.7)) + Tap(vec2(0.7, -0.7)) + Tap(vec2(-0.7, -0.7)));
    color += 0.03 * (Tap(vec2(1.0, 0.0)) + Tap(vec2(-1.0, 0.0)) + Tap(vec2(0.0, 1.0)) + Tap(vec2(0.0, -1.0)));
    color *= v_color;
#else
    vec4 color = texture(u_picture, v_uv) * v_color;
#endif
#ifdef TINT
    float grey = dot(color.rgb, vec3(0.299, 0.587, 0.114));
    color.rgb = mix(color.rgb, vec3(grey), u_greyscale);
    color.rgb = mix(color.rgb, (grey * 0.6 + color.a * 0.4) * u_tint.rgb, u_tint.a);
#endif
#ifdef MASK
    highp vec2 inside = step(abs(v_mask - 0.5), vec2(0.5));
    float opacity = texture(u_mask, u_maskUv.xy + clamp(v_mask, 0.0, 1.0) * u_maskUv.zw).a * inside.x * inside.y;
    color *= abs(u_maskOutside - opacity);
#endif
    o_color = color;
}
)";

std::uint32_t Compile(GLenum kind, const std::string& defines, const char* source) {
    // The version has to be the very first line of the source, so the defines go in after it.
    const std::string whole = "#version 300 es\nprecision mediump float;\n" + defines + source;
    const char* text = whole.c_str();
    const std::uint32_t shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    int isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (isGood) return shader;
    char reason[1024] = "";
    glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    throw std::runtime_error(fmt::format("A shader with the features [{}] does not compile: {}", defines, reason));
}

}  // namespace

Shaders::~Shaders() {
    for (const Program& program : m_programs) {
        if (program.handle) glDeleteProgram(program.handle);
    }
}

// Without SHADING being smooth, a whole triangle takes the colour of its last vertex, so corners
// of different colours need k_text or k_shaded.
Shaders::Program Shaders::Make(std::uint8_t features) {
    const FrameDiary::Work work("shader", std::to_string(features));
    // Most pictures have one colour, and interpolating it would cost about as much as the rest of their shader.
    std::string defines = features & (k_text | k_shaded) ? "#define SHADING\n" : "#define SHADING flat\n";
    if (features & k_text) defines += "#define TEXT\n";
    if (features & k_tint) defines += "#define TINT\n";
    if (features & k_blur) defines += "#define BLUR\n";
    if (features & k_mask) defines += "#define MASK\n";
    const std::uint32_t vertex = Compile(GL_VERTEX_SHADER, defines, k_vertexShader);
    const std::uint32_t fragment = Compile(GL_FRAGMENT_SHADER, defines, k_fragmentShader);
    const std::uint32_t handle = glCreateProgram();
    glAttachShader(handle, vertex);
    glAttachShader(handle, fragment);
    glLinkProgram(handle);
    // While attached, the shaders are only marked; they go away together with the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    // glUniform1i writes to the program in use. The texture units stay stored in the program, so
    // setting them once is enough.
    glUseProgram(handle);
    const auto place = [handle](const char* name) { return glGetUniformLocation(handle, name); };
    glUniform1i(place("u_picture"), 0);
    glUniform1i(place("u_mask"), 1);
    // In the order of Program's fields. A uniform that these features leave out gets the location
    // -1, which GL ignores when it is set, so Set needs no checks.
    return {handle,
            place("u_view"),
            place("u_greyscale"),
            place("u_tint"),
            place("u_blurStep"),
            place("u_limits"),
            place("u_maskMatrix"),
            place("u_maskOrigin"),
            place("u_maskUv"),
            place("u_maskOutside")};
}

// Maps the view to GL's range of -1 to 1. With x = 10 and width = 20 the scale is 0.1 and the
// origin -2, so 10 lands on -1 and 30 on 1. The view must not be empty, as its size is divided by.
// It is sent each time, because the program may last have served another view.
void Shaders::Use(std::uint8_t features, const Rect& view) {
    Program& program = m_programs[features];
    if (!program.handle) program = Make(features);
    m_current = &program;
    glUseProgram(program.handle);
    glUniform4f(program.view, 2 / view.width, 2 / view.height, -1 - 2 * view.x / view.width,
                -1 - 2 * view.y / view.height);
}

void Shaders::Set(const ShaderEffect& effect) {
    glUniform1f(m_current->greyscale, effect.greyscale);
    glUniform4f(m_current->tint, effect.tint.r, effect.tint.g, effect.tint.b, effect.tint.a);
    glUniform2f(m_current->blurStep, effect.blurStep.x, effect.blurStep.y);
    // As two corners, since the shader clamps between them; the mask's part below goes as origin
    // and size.
    glUniform4f(m_current->limits, effect.limits.x, effect.limits.y, effect.limits.Max().x, effect.limits.Max().y);
}

void Shaders::Set(const ShaderMask& mask) {
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, mask.texture);
    // Back to unit 0, so that later binds reach the picture and not the mask.
    glActiveTexture(GL_TEXTURE0);
    glUniform4f(m_current->maskMatrix, mask.toMask.a, mask.toMask.b, mask.toMask.c, mask.toMask.d);
    glUniform2f(m_current->maskOrigin, mask.toMask.x, mask.toMask.y);
    glUniform4f(m_current->maskUv, mask.uv.x, mask.uv.y, mask.uv.width, mask.uv.height);
    glUniform1f(m_current->maskOutside, mask.showsOutside ? 1.0f : 0.0f);
}

}  // namespace engine
