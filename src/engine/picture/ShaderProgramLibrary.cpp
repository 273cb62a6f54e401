/*
 * Compiles and links a program and remembers the numbers last sent to each uniform, so that
 * repeating them costs no call to OpenGL. The constructor makes a table of uniforms sorted by
 * name, which `find` searches; `write` compares with the table and lets `send` pass on what
 * changed. Textures are kept apart, one place for each sampler's unit. Whatever touches OpenGL
 * activates the context first.
 */
#include <GLES3/gl3.h>

#include "engine/object/LoadedThing.h"
#include "engine/picture/GraphicsContext.h"

namespace engine {

static unsigned compileShader(GLenum kind, std::string_view name, std::string_view source,
                              std::span<const std::string> keywords) {
    std::string text =
        "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n"
        "precision highp sampler2DShadow;\n";
    for (const auto& keyword : keywords) text += "#define " + keyword + "\n";
    // #version has to be the first line, so the keywords come between it and the source. Counting
    // anew makes the line numbers in error messages those of the source.
    text += "#line 1\n";
    text += source;
    const char* lines = text.c_str();
    unsigned id = glCreateShader(kind);
    glShaderSource(id, 1, &lines, nullptr);
    glCompileShader(id);
    GLint isGood = 0;
    glGetShaderiv(id, GL_COMPILE_STATUS, &isGood);
    if (isGood) return id;
    char words[2048] = "";
    glGetShaderInfoLog(id, sizeof words, nullptr, words);
    glDeleteShader(id);
    throw std::runtime_error("shader " + std::string(name) +
                             (kind == GL_VERTEX_SHADER ? " (vertex): " : " (fragment): ") + words);
}

static std::size_t partsOf(GLenum type) {
    switch (type) {
        case GL_FLOAT_VEC2: return 2;
        case GL_FLOAT_VEC3: return 3;
        case GL_FLOAT_VEC4: return 4;
        case GL_FLOAT_MAT4: return 16;
        // Single floats, whole numbers, bools and samplers all take one place.
        default: return 1;
    }
}

ShaderProgram::ShaderProgram(std::shared_ptr<GraphicsContext> owner, std::string_view name, std::string_view vertex,
                             std::string_view fragment, std::span<const std::string> keywords)
    : context(std::move(owner)) {
    context->activate();
    const unsigned vertexShader = compileShader(GL_VERTEX_SHADER, name, vertex, keywords);
    unsigned fragmentShader = 0;
    try {
        fragmentShader = compileShader(GL_FRAGMENT_SHADER, name, fragment, keywords);
    } catch (...) {
        // A constructor that throws gets no destructor call, so it must clean up by itself, here
        // and after a failed link.
        glDeleteShader(vertexShader);
        throw;
    }
    id = glCreateProgram();
    glAttachShader(id, vertexShader);
    glAttachShader(id, fragmentShader);
    glLinkProgram(id);
    // While attached they are only marked, and go when the program goes.
    glDeleteShader(vertexShader);
    glDeleteShader(fragmentShader);
    GLint isGood = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &isGood);
    if (!isGood) {
        char words[2048] = "";
        glGetProgramInfoLog(id, sizeof words, nullptr, words);
        glDeleteProgram(id);
        throw std::runtime_error("shader " + std::string(name) + ": " + words);
    }

    // Frame is 0, Object 1, Extra 2. A block that the program lacks still uses up its number, so
    // the others never move.
    unsigned binding = 0;
    for (const char* block : {"Frame", "Object", "Extra"}) {
        GLuint index = glGetUniformBlockIndex(id, block);
        if (index != GL_INVALID_INDEX) glUniformBlockBinding(id, index, binding);
        ++binding;
    }

    // glUniform1i below speaks to the program in use.
    context->useProgram(id);
    GLint count = 0;
    glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char text[128] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(id, GLuint(i), sizeof text, nullptr, &size, &type, text);
        const int location = glGetUniformLocation(id, text);
        if (location < 0) continue;  // a member of a block
        std::string_view uniform = text;
        // OpenGL lists an array under its first element; callers ask for the bare name.
        if (uniform.ends_with("[0]")) uniform.remove_suffix(3);
        int unit = -1;
        if (type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW) {
            unit = int(textures.size());
            textures.push_back(nullptr);
            glUniform1i(location, unit);
        }
        const std::size_t parts = partsOf(type);
        // Zeros are also what OpenGL gives uniforms after linking, so the table is right before
        // anything is sent. An array of three vec4 has 12 places.
        uniforms.push_back({uniform, type, location, unit, parts, std::vector<float>(parts * std::size_t(size))});
    }
    // `find` searches by halves and relies on this order. It also hands out pointers into the
    // vector, which must not grow after this.
    std::ranges::sort(uniforms, {}, &Uniform::name);
    assert(std::ranges::adjacent_find(uniforms, {}, &Uniform::name) == uniforms.end());
    LoadedThing::begins(
        this, LoadedThing::Kind::Shader,
        [](const void* thing) {
            const auto& program = *static_cast<const ShaderProgram*>(thing);
            program.context->activate();
            GLint bytes = 0;
            glGetProgramiv(program.id, GL_PROGRAM_BINARY_LENGTH, &bytes);
            return std::int64_t(bytes);
        },
        std::string(name));
}

ShaderProgram::~ShaderProgram() {
    // Before the program is deleted, as the function given to `begins` still asks for its size.
    LoadedThing::ends(this);
    context->activate();
    // OpenGL keeps a deleted program for as long as it is in use.
    if (context->program == id) context->useProgram(0);
    glDeleteProgram(id);
}

ShaderProgram::Uniform* ShaderProgram::find(ValueName name) {
    auto at = std::ranges::lower_bound(uniforms, name, {}, &Uniform::name);
    return at != uniforms.end() && at->name == name ? &*at : nullptr;
}

void ShaderProgram::write(Uniform& uniform, std::span<const float> numbers) {
    auto& sent = uniform.sent;
    // Rounded up to whole elements and cut to what the uniform holds: 6 numbers for an array of
    // vec4 become 8, the last two 0. Elements beyond keep their values.
    const std::size_t parts = uniform.parts,
                      elements = std::min((numbers.size() + parts - 1) / parts * parts, sent.size());
    bool isNew = false;
    for (std::size_t i = 0; i < elements; ++i) {
        const float number = i < numbers.size() ? numbers[i] : 0;
        isNew |= sent[i] != number;
        sent[i] = number;
    }
    if (isNew) send(uniform, elements);
}

// Zeros are sent without comparing; a sampler just lets go of its texture.
void ShaderProgram::forget(Uniform& uniform) {
    if (uniform.unit >= 0) return textures[std::size_t(uniform.unit)].reset();
    std::ranges::fill(uniform.sent, 0.0f);
    send(uniform, uniform.sent.size());
}

void ShaderProgram::send(const Uniform& uniform, std::size_t numbers) {
    context->activate();
    context->useProgram(id);
    const auto count = GLsizei(numbers / uniform.parts);
    const auto& sent = uniform.sent;
    switch (uniform.type) {
        case GL_FLOAT: glUniform1fv(uniform.location, count, sent.data()); break;
        case GL_FLOAT_VEC2: glUniform2fv(uniform.location, count, sent.data()); break;
        case GL_FLOAT_VEC3: glUniform3fv(uniform.location, count, sent.data()); break;
        case GL_FLOAT_VEC4: glUniform4fv(uniform.location, count, sent.data()); break;
        case GL_FLOAT_MAT4: glUniformMatrix4fv(uniform.location, count, GL_FALSE, sent.data()); break;
        // Whole numbers travel as floats, exact up to 16,777,216, and only the first element is
        // sent.
        case GL_INT:
        case GL_BOOL: glUniform1i(uniform.location, GLint(sent[0])); break;
        default: break;
    }
}

void ShaderProgram::set(Uniform& sampler, const TexturePointer& texture) {
    // A uniform that is no sampler is passed over silently.
    if (sampler.unit >= 0) textures[std::size_t(sampler.unit)] = texture;
}

}
