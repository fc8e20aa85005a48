#include "engine/draw/texture.h"

#include <SDL.h>
#include <SDL_image.h>
#include <SDL_opengles2.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/lookup.h"
#include "engine/base/time.h"

namespace {

SDL_Renderer* renderer = nullptr;
uint32_t card_number = 0;
std::vector<Texture*> pages;  // of bundles, that are or were on the card

bool IsPowerOfTwo(int n) { return (n & (n - 1)) == 0; }

SDL_BlendMode Premultiplied() {
    constexpr auto kAll = SDL_BLENDFACTOR_ONE, kRest = SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA;
    return SDL_ComposeCustomBlendMode(kAll, kRest, SDL_BLENDOPERATION_ADD, kAll, kRest,
                                      SDL_BLENDOPERATION_ADD);
}

}  // namespace

void Texture::SetRenderer(SDL_Renderer* now) {
    renderer = now;
    card_number++;
    if (renderer) SDL_SetRenderDrawBlendMode(renderer, Premultiplied());
}
SDL_Renderer* Texture::Renderer() { return renderer; }

Texture::Texture(Pixels pixels) : size_{pixels->w, pixels->h}, pixels_(WithMipmaps(std::move(pixels))) {}

Texture::Texture(int width, int height, Use use) : use_(use) {
    size_ = {std::clamp(width, 1, PictureFile::kLargestSide),
             std::clamp(height, 1, PictureFile::kLargestSide)};
    if (use == Use::Written) pixels_.push_back(PictureFile::Blank(size_));
}

Texture::~Texture() {
    std::erase(pages, this);
    if (OnCard()) SDL_DestroyTexture(native_);
}

bool Texture::OnCard() const { return native_ && card_ == card_number && renderer; }

bool Texture::Load() {
    if (size_.width > 0 || failed_) return !failed_;
    auto file = bundle_.Read(Bundle::Kind::Picture, picture_);
    const auto size = file ? PictureFile::SizeOf(*file) : std::nullopt;
    if (size) {
        size_ = *size;
        IMG_Init(IMG_INIT_PNG);  // not while others read
        reading_ = std::async(std::launch::async, [file = std::move(*file)] {
            return WithMipmaps(PictureFile::Read(file, true));
        });
    } else {
        failed_ = true;
        Log::Error("bundle ", bundle_.Name(), ": the page of picture \"", picture_, "\" can't be read");
    }
    return !failed_;
}

bool Texture::IsRead() {
    if (OnCard() || picture_.empty()) return true;
    if (!reading_.valid()) size_ = {};  // an earlier card had it
    return !Load() || reading_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void Texture::Put(int x, int y, int width, int height, const void* pixels) {
    const bool fits = x >= 0 && y >= 0 && width > 0 && width <= Width() - x && height <= Height() - y;
    if (pixels_.empty() || !fits) return;
    const SDL_Surface& sheet = *pixels_.front();
    for (int row = 0; row < height; row++) {
        auto* const to = static_cast<uint8_t*>(sheet.pixels) + (y + row) * sheet.pitch + 4 * x;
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
        const SDL_Surface& sheet = *pixels_.front();
        const SDL_Rect rows{0, unsent_top_, Width(), unsent_bottom_ - unsent_top_};
        SDL_UpdateTexture(native_, &rows, static_cast<uint8_t*>(sheet.pixels) + unsent_top_ * sheet.pitch,
                          sheet.pitch);
        unsent_top_ = unsent_bottom_ = 0;
    }
    return native_;
}

void Texture::MakeNative() {
    native_ = nullptr;
    if (!picture_.empty()) {
        if (!reading_.valid()) size_ = {};  // an earlier card had it
        if (!Load()) return;
        pixels_ = reading_.get();
        failed_ = !pixels_.front();
        if (failed_) Log::Error("bundle ", bundle_.Name(), ": page of picture \"", picture_, "\" is damaged");
    }
    if (failed_) return;
    const int access = use_ == Use::DrawnTo ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC;
    native_ = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, access, Width(), Height());
    if (!native_) {
        Log::Error("no texture of ", Width(), " x ", Height(), ": ", SDL_GetError());
        failed_ = true;
        return;
    }
    card_ = card_number;
    SDL_SetTextureBlendMode(native_, Premultiplied());
    SDL_SetTextureScaleMode(native_, SDL_ScaleModeLinear);
    if (!pixels_.empty()) {
        SDL_UpdateTexture(native_, nullptr, pixels_.front()->pixels, pixels_.front()->pitch);
    }
    unsent_top_ = unsent_bottom_ = 0;
    if (use_ == Use::Read) SendMipmaps();
    if (picture_.empty()) return;
    pixels_.clear();
    if (!Contains(pages, this)) pages.push_back(this);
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

void Texture::SendMipmaps() {
    // SDL has no call for it.
    const auto send = reinterpret_cast<PFNGLTEXIMAGE2DPROC>(SDL_GL_GetProcAddress("glTexImage2D"));
    const auto set = reinterpret_cast<PFNGLTEXPARAMETERIPROC>(SDL_GL_GetProcAddress("glTexParameteri"));
    const bool any_size = SDL_GL_ExtensionSupported("GL_OES_texture_npot");
    if (!send || !set || !(any_size || (IsPowerOfTwo(Width()) && IsPowerOfTwo(Height())))) return;
    if (SDL_GL_BindTexture(native_, nullptr, nullptr) != 0) return;
    for (size_t i = 1; i < pixels_.size(); i++) {
        const SDL_Surface& copy = *pixels_[i];
        send(GL_TEXTURE_2D, static_cast<GLint>(i), GL_RGBA, copy.w, copy.h, 0, GL_RGBA, GL_UNSIGNED_BYTE,
             copy.pixels);
    }
    set(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    // Edges of frames are squeezed along one side alone: without this they blur across it too.
    if (SDL_GL_ExtensionSupported("GL_EXT_texture_filter_anisotropic")) {
        set(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 8);
    }
    SDL_GL_UnbindTexture(native_);
}

Texture::Drawing::Drawing(Texture& texture) : before_(SDL_GetRenderTarget(renderer)) {
    SDL_SetRenderTarget(renderer, texture.Native());
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
}
Texture::Drawing::~Drawing() { SDL_SetRenderTarget(renderer, before_); }
