#include "engine/draw/texture.h"

#include <SDL.h>
#include <SDL_image.h>
#include <SDL_opengles2.h>

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/time.h"

namespace {

constexpr int kLargestSide = 8192;             // more is a damaged file, or one that would eat the memory

SDL_Renderer* renderer = nullptr;
uint32_t card_number = 0;
std::vector<Texture*> pages;                   // of bundles, that are or were on the card

bool IsPowerOfTwo(int n) { return (n & (n - 1)) == 0; }

SDL_BlendMode Premultiplied() {
    constexpr auto kAll = SDL_BLENDFACTOR_ONE, kRest = SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA;
    return SDL_ComposeCustomBlendMode(kAll, kRest, SDL_BLENDOPERATION_ADD, kAll, kRest, SDL_BLENDOPERATION_ADD);
}

void Premultiply(SDL_Surface* surface) {
    for (int y = 0; y < surface->h; y++) {
        auto* pixel = static_cast<uint8_t*>(surface->pixels) + y * surface->pitch;
        for (int x = 0; x < surface->w; x++, pixel += 4) {
            for (int i = 0; i < 3; i++) pixel[i] = static_cast<uint8_t>((pixel[i] * pixel[3] + 127) / 255);
        }
    }
}

}  // namespace

void Texture::SetRenderer(SDL_Renderer* now) {
    renderer = now;
    card_number++;
    if (renderer) SDL_SetRenderDrawBlendMode(renderer, Premultiplied());
}
SDL_Renderer* Texture::Renderer() { return renderer; }

Texture::Texture(std::string_view file) { Take(file, false); }

Texture::Texture(int width, int height, Use use) : use_(use) {
    width_ = std::clamp(width, 1, kLargestSide);
    height_ = std::clamp(height, 1, kLargestSide);
    if (use != Use::DrawnTo) pixels_ = SDL_CreateRGBSurfaceWithFormat(0, width_, height_, 32, SDL_PIXELFORMAT_RGBA32);
}

bool Texture::OnCard() const { return native_ && card_ == card_number && renderer; }

Texture::Texture(int width, int height, const void* pixels) : Texture(width, height, Use::Read) {
    Put(0, 0, width, height, pixels);
}

Texture::~Texture() {
    std::erase(pages, this);
    if (OnCard()) SDL_DestroyTexture(native_);
    SDL_FreeSurface(pixels_);
}

void Texture::Take(std::string_view file, bool premultiplied) {
    SDL_Surface* read = IMG_Load_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
    if (read && read->w <= kLargestSide && read->h <= kLargestSide) {
        pixels_ = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
    }
    SDL_FreeSurface(read);
    failed_ = !pixels_;
    if (failed_) return;
    width_ = pixels_->w;
    height_ = pixels_->h;
    if (!premultiplied) Premultiply(pixels_);
}

bool Texture::Load() {
    if (width_ > 0 || failed_) return !failed_;
    const auto file = bundle_.Read(Bundle::Kind::Picture, picture_);
    Take(file ? *file : std::string(), true);
    if (failed_) Log::Error("bundle ", bundle_.Name(), ": the page of picture \"", picture_, "\" can't be read");
    return !failed_;
}

void Texture::Put(int x, int y, int width, int height, const void* pixels) {
    if (!pixels_ || x < 0 || y < 0 || width > width_ - x || height > height_ - y) return;
    for (int row = 0; row < height; row++) {
        auto* const to = static_cast<uint8_t*>(pixels_->pixels) + (y + row) * pixels_->pitch + 4 * x;
        std::memcpy(to, static_cast<const uint32_t*>(pixels) + row * width, 4 * static_cast<size_t>(width));
    }
    const bool none = unsent_top_ == unsent_bottom_;
    unsent_top_ = none ? y : std::min(unsent_top_, y);
    unsent_bottom_ = none ? y + height : std::max(unsent_bottom_, y + height);
}

SDL_Texture* Texture::Native() {
    if (!renderer) return nullptr;
    seen_ = Time::Real();
    if (!OnCard()) MakeNative();
    if (native_ && unsent_top_ != unsent_bottom_) {
        const SDL_Rect rows{0, unsent_top_, width_, unsent_bottom_ - unsent_top_};
        SDL_UpdateTexture(native_, &rows, static_cast<uint8_t*>(pixels_->pixels) + unsent_top_ * pixels_->pitch,
                          pixels_->pitch);
        unsent_top_ = unsent_bottom_ = 0;
    }
    return native_;
}

void Texture::MakeNative() {
    native_ = nullptr;
    if (!pixels_ && use_ == Use::Read) width_ = 0;  // an earlier card had them: read again
    if (!Load()) return;
    const int access = use_ == Use::DrawnTo ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC;
    native_ = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, access, width_, height_);
    if (!native_) {
        Log::Error("no texture of ", width_, " x ", height_, ": ", SDL_GetError());
        failed_ = true;
        return;
    }
    card_ = card_number;
    SDL_SetTextureBlendMode(native_, Premultiplied());
    SDL_SetTextureScaleMode(native_, SDL_ScaleModeLinear);
    if (pixels_) SDL_UpdateTexture(native_, nullptr, pixels_->pixels, pixels_->pitch);
    unsent_top_ = unsent_bottom_ = 0;
    if (use_ == Use::Read) AddMipmaps();
    if (picture_.empty()) return;
    SDL_FreeSurface(std::exchange(pixels_, nullptr));
    if (std::find(pages.begin(), pages.end(), this) == pages.end()) pages.push_back(this);
}

bool Texture::ReleaseUnseen(double seconds) {
    Texture* oldest = nullptr;
    for (Texture* page : pages) {
        if (page->OnCard() && (!oldest || page->seen_ < oldest->seen_)) oldest = page;
    }
    if (!oldest || Time::Real() - oldest->seen_ < seconds) return false;
    SDL_DestroyTexture(std::exchange(oldest->native_, nullptr));
    return true;
}

// Smaller copies of the picture, from which the card draws it when it is small on screen. Without them a zoomed-out
// map shimmers. SDL has no call for it.
void Texture::AddMipmaps() {
    const auto make = reinterpret_cast<void (*)(GLenum)>(SDL_GL_GetProcAddress("glGenerateMipmap"));
    const auto set = reinterpret_cast<void (*)(GLenum, GLenum, GLint)>(SDL_GL_GetProcAddress("glTexParameteri"));
    const bool any_size = SDL_GL_ExtensionSupported("GL_OES_texture_npot");
    if (!make || !set || !(any_size || (IsPowerOfTwo(width_) && IsPowerOfTwo(height_)))) return;
    if (SDL_GL_BindTexture(native_, nullptr, nullptr) != 0) return;
    make(GL_TEXTURE_2D);
    set(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    SDL_GL_UnbindTexture(native_);
}

Texture::Drawing::Drawing(Texture& texture) : before_(SDL_GetRenderTarget(renderer)), texture_(texture) {
    SDL_SetRenderTarget(renderer, texture.Native());
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
}
Texture::Drawing::~Drawing() {
    SDL_SetRenderTarget(renderer, before_);    // which also sends what was drawn
    texture_.AddMipmaps();
}
