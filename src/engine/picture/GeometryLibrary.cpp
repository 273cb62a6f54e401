/*
 * Keeps vertex, index and block data in GL buffers, and records in a vertex array how shaders read
 * them. Public calls that reach GL activate the owning context first, and bind vertex arrays
 * through it, so that its record of what is bound stays true. Shared pointers keep the context and
 * the buffers alive as long as a geometry uses them.
 */
#include <GLES3/gl3.h>

#include "engine/object/LoadedThing.h"
#include "engine/picture/GraphicsContext.h"

namespace engine {

GpuBuffer::GpuBuffer(std::shared_ptr<GraphicsContext> owner, Use use) : context(std::move(owner)), use(use) {
    context->activate();
    id = context->newBuffers.take();
}

GpuBuffer::~GpuBuffer() {
    context->activate();
    glDeleteBuffers(1, &id);
}

void GpuBuffer::write(const void* data, std::size_t size) {
    context->activate();
    // The target for indices belongs to the bound geometry, and must not change there.
    const GLenum target = use == Use::Block ? GL_UNIFORM_BUFFER : GL_ARRAY_BUFFER;
    const GLenum kind = use == Use::Indices ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW;
    glBindBuffer(target, id);
    length = size;
    // 20,000 bytes get storage first, then arrive as 8000, 8000 and 4000; up to 8000 bytes, or
    // above 4 MB, one call takes all.
    const bool isWhole = size <= GraphicsContext::mostAtOnce || size > GraphicsContext::mostInPieces;
    glBufferData(target, GLsizeiptr(size), isWhole ? data : nullptr, kind);
    if (!isWhole) context->writeBuffer(target, 0, data, size);
}

void GpuBuffer::writePart(std::size_t offset, const void* data, std::size_t size) {
    assert(offset + size <= length);
    context->activate();
    const GLenum target = use == Use::Block ? GL_UNIFORM_BUFFER : GL_ARRAY_BUFFER;
    glBindBuffer(target, id);
    context->writeBuffer(target, offset, data, size);
}

Geometry::Geometry(std::shared_ptr<GraphicsContext> owner, std::vector<VertexStream> streams, BufferPointer indices,
                   Index kind)
    : context(std::move(owner)),
      inputs(std::move(streams)),
      indexBuffer(std::move(indices)),
      kind(indexBuffer ? kind : Index::None) {
    context->activate();
    id = context->newGeometries.take();
    // While bound, the vertex array records the inputs and the index buffer. Unbinding it
    // afterwards keeps later index bindings out of it.
    context->bindGeometry(id);
    for (const auto& stream : inputs) point(stream, 0);
    if (indexBuffer) glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer->id);
    context->bindGeometry(0);
    LoadedThing::begins(this, LoadedThing::Kind::Mesh, [](const void* thing) {
        const auto& mesh = *static_cast<const Geometry*>(thing);
        std::size_t bytes = mesh.indexBuffer ? mesh.indexBuffer->size() : 0;
        for (const auto& stream : mesh.inputs) bytes += stream.buffer->size();
        return std::int64_t(bytes);
    });
}

Geometry::~Geometry() {
    LoadedThing::ends(this);
    context->activate();
    // GL falls back to 0 when the bound vertex array is deleted. The record must follow, or a new
    // one with the same name would pass for bound.
    if (context->geometry == id) context->geometry = 0;
    glDeleteVertexArrays(1, &id);
}

void Geometry::point(const VertexStream& stream, int first) {
    // Indexed by VertexInput::Kind, so both must keep the same order.
    static constexpr GLenum kinds[] = {GL_FLOAT, GL_BYTE, GL_UNSIGNED_BYTE, GL_SHORT, GL_UNSIGNED_SHORT};
    // glVertexAttribPointer takes whichever buffer is bound here at that moment.
    glBindBuffer(GL_ARRAY_BUFFER, stream.buffer->id);
    for (const auto& input : stream.inputs) {
        // With stride 64, offset 16 and `first` 10, reading begins at byte 656.
        auto offset = reinterpret_cast<const void*>(std::intptr_t(input.offset) + std::intptr_t(first) * stream.stride);
        glEnableVertexAttribArray(GLuint(input.location));
        glVertexAttribPointer(GLuint(input.location), input.parts, kinds[input.kind], !input.asIs, stream.stride,
                              offset);
        // As a number, true steps once for each instance, and false, being 0, once for each
        // vertex.
        glVertexAttribDivisor(GLuint(input.location), stream.perInstance);
    }
}

void Geometry::beginInstancesAt(int first) {
    if (first == firstInstance) return;
    firstInstance = first;
    context->activate();
    context->bindGeometry(id);
    for (const auto& stream : inputs)
        if (stream.perInstance) point(stream, first);
}

}
