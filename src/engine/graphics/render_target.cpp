/*
 * Wraps a texture in a framebuffer that starts out clear, and reads it back through ReadPixels.
 * The framebuffer goes with this object, while the texture is shared and may live on in sprites.
 */
#include "engine/graphics/render_target.h"

#include <stdexcept>

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include "engine/graphics/read_pixels.h"

namespace engine {

RenderTarget::RenderTarget(int width, int height) : m_texture(new Texture("target", width, height)) {
    m_texture->Allocate(width, height, Texture::Channels::Color, nullptr);
    int bound = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
    glGenFramebuffers(1, &m_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_texture->m_handle, 0);
    const bool isComplete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    // Put back before the check can throw, so a target made in the middle of a frame leaves the
    // binding as it was.
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(bound));
    if (!isComplete) {
        // A constructor that throws gets no destructor call, so the framebuffer has to be deleted
        // here.
        glDeleteFramebuffers(1, &m_framebuffer);
        throw std::runtime_error(fmt::format("A picture of {}x{} pixels can't be drawn into", width, height));
    }
}

RenderTarget::~RenderTarget() { glDeleteFramebuffers(1, &m_framebuffer); }

Bitmap RenderTarget::Read() const { return ReadPixels(m_framebuffer, 0, 0, m_texture->Width(), m_texture->Height()); }

}  // namespace engine
