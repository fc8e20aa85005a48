// Pixels on the graphics card: an atlas page, a large picture, a sheet that code writes on, or a target that
// is drawn to. A `Picture` is a part of a page. Only drawing looks in here.
#pragma once

#include <future>
#include <string>
#include <string_view>

#include "engine/assets/bundle.h"
#include "engine/draw/mipmaps.h"

struct SDL_Renderer;
struct SDL_Texture;

class Texture {
public:
    using Pixels = PictureFile::Pixels;
    // The page of a bundle's picture, read when it is first drawn.
    Texture(Bundle bundle, std::string_view picture) : bundle_(bundle), picture_(picture) {}
    explicit Texture(Pixels pixels);  // once and for all
    enum class Use { Read, Written, DrawnTo };
    Texture(int width, int height, Use use);  // transparent
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Begins to read it, so that all pages of a frame are read side by side. False when there is nothing to
    // show.
    bool Load();
    bool IsRead();  // it can be drawn at once; if not, reading begins
    int Width() const { return size_.width; }
    int Height() const { return size_.height; }

    void Put(int x, int y, int width, int height, const void* pixels);
    SDL_Texture* Native();  // with all that was written; null when there is none

    bool OnCard() const;  // what was drawn to it is still there

    // Takes one bundle's page off the card: the one longest not drawn, if that is so many seconds. It is read
    // again when it is needed. False: there is none.
    static bool ReleaseUnseen(double seconds);

    // While it lives, all drawing goes to a texture that is there to be drawn to, which it clears first.
    class Drawing {
    public:
        explicit Drawing(Texture& texture);
        ~Drawing();

    private:
        SDL_Texture* const before_;
    };

    // The graphics card came or went (null). Pages outlive it and send their pixels to the next one.
    static void SetRenderer(SDL_Renderer* renderer);
    static SDL_Renderer* Renderer();

private:
    void MakeNative();
    void SendMipmaps();

    Bundle bundle_;
    std::string picture_;  // empty: not from a bundle
    Use use_ = Use::Read;
    bool failed_ = false;
    PictureFile::Size size_;
    std::future<std::vector<Pixels>> reading_;
    std::vector<Pixels> pixels_;  // with smaller copies; kept when they can't be read again
    SDL_Texture* native_ = nullptr;
    uint32_t card_ = 0;                       // on which the texture is
    int unsent_top_ = 0, unsent_bottom_ = 0;  // rows that were written since
    double seen_ = 0;                         // when it was last drawn
};
