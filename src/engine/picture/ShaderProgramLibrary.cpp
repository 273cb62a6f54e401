#include <GLES3/gl3.h>

#include "engine/picture/GraphicsContext.h"

namespace engine {

namespace {

unsigned compileShader(GLenum kind, std::string_view name, std::string_view source, std::span<const std::string> keywords) {
    std::string text = "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n"
                       "precision highp sampler2DShadow;\n";
    for (const auto& keyword : keywords) text += "#define " + keyword + "\n";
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
    throw std::runtime_error("shader " + std::string(name) + (kind == GL_VERTEX_SHADER ? " (vertex): " : " (fragment): ") +
                             words);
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
        glDeleteShader(vertexShader);
        throw;
    }
    id = glCreateProgram();
    glAttachShader(id, vertexShader);
    glAttachShader(id, fragmentShader);
    glLinkProgram(id);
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

    unsigned binding = 0;
    for (const char* block : {"Frame", "Object", "Extra"}) {
        GLuint index = glGetUniformBlockIndex(id, block);
        if (index != GL_INVALID_INDEX) glUniformBlockBinding(id, index, binding);
        ++binding;
    }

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
        std::string uniform = text;
        if (uniform.ends_with("[0]")) uniform.resize(uniform.size() - 3);
        int unit = -1;
        if (type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW) {
            unit = int(textures.size());
            textures.push_back(nullptr);
            glUniform1i(location, unit);
        }
        uniforms.push_back({std::move(uniform), location, unit});
    }
    std::sort(uniforms.begin(), uniforms.end(), [](auto& a, auto& b) { return a.name < b.name; });
}

ShaderProgram::~ShaderProgram() {
    context->activate();
    if (context->program == id) context->useProgram(0);
    glDeleteProgram(id);
}

const ShaderProgram::Uniform* ShaderProgram::find(std::string_view name) const {
    auto at = std::lower_bound(uniforms.begin(), uniforms.end(), name, [](auto& a, auto& b) { return a.name < b; });
    return at != uniforms.end() && at->name == name ? &*at : nullptr;
}

int ShaderProgram::prepare(std::string_view name) {
    const Uniform* uniform = find(name);
    if (!uniform) return -1;  // which GL skips
    context->activate();
    context->useProgram(id);
    return uniform->location;
}

void ShaderProgram::set(std::string_view name, float value) { glUniform1f(prepare(name), value); }
void ShaderProgram::set(std::string_view name, int value) { glUniform1i(prepare(name), value); }
void ShaderProgram::set(std::string_view name, const Vec2& value) { glUniform2fv(prepare(name), 1, &value.x); }
void ShaderProgram::set(std::string_view name, const Vec3& value) { glUniform3fv(prepare(name), 1, &value.x); }
void ShaderProgram::set(std::string_view name, const Vec4& value) { glUniform4fv(prepare(name), 1, &value.x); }
void ShaderProgram::set(std::string_view name, const Mat4& value) {
    glUniformMatrix4fv(prepare(name), 1, GL_FALSE, &value[0].x);
}
void ShaderProgram::set(std::string_view name, std::span<const Vec4> values) {
    if (!values.empty()) glUniform4fv(prepare(name), GLsizei(values.size()), &values[0].x);
}
void ShaderProgram::set(std::string_view name, TexturePointer texture) {
    const Uniform* uniform = find(name);
    if (uniform && uniform->unit >= 0) textures[std::size_t(uniform->unit)] = std::move(texture);
}

}
