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
    // The page of a bundle's picture, read when it is first wanted.
    Texture(Bundle bundle, std::string_view picture) : bundle_(bundle), picture_(picture) {}
    explicit Texture(Pixels pixels);  // once and for all
    enum class Use { Read, Written, DrawnTo };
    Texture(int width, int height, Use use);  // transparent
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Whether it can be drawn. If not, ask again in the next frames: workers read a few pages at a time, and
    // one a frame goes to the card. Who can't wait names all pages and then asks once more: the frame stops.
    // Next: somebody waits for it, so it goes before those that were only seen.
    // A page that is drawn so small that its n-th smaller copy is sharp enough needs no larger ones, and soon
    // has none.
    enum class Wanted { Soon, Next, Now };
    bool IsThere(Wanted wanted = Wanted::Soon, int copy = 0);
    bool HasFailed() const { return failed_; }  // it will never be there
    // Nothing shows through it, or through a part: its sides go from 0 to 1.
    bool IsOpaque() const { return opaque_.all; }
    bool IsOpaque(const Rect& part) const;
    int Width() const { return size_.width; }  // once it is there
    int Height() const { return size_.height; }

    void Put(int x, int y, int width, int height, const void* pixels);
    SDL_Texture* Native();  // with all that was written; null when it isn't there

    bool OnCard() const;  // what was drawn to it is still there

    // Takes one bundle's page off the card: the one longest not drawn, if that is so many seconds, and never
    // what is being looked at. It is read again when it is needed. Null: there is none.
    static const Texture* ReleaseUnseen(double seconds);
    static size_t Memory();  // bytes that the pages of bundles take on the card

    // A processor that has to draw by itself draws coarser than a card, many times faster. Pictures that
    // somebody keeps are worth the time.
    static void DrawFinely(bool finely);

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
    // Of what is drawn next from this one, or in plain colours (null): whether what is behind it shows through.
    static void SetBlending(SDL_Texture* native, bool blends);

private:
    bool IsPageOnCard() const { return OnCard() && !picture_.empty(); }
    bool IsRead(Wanted wanted, int copy);
    static void ForgetUnwanted();
    void MakeNative();
    bool SendMipmaps();  // with the picture itself; false: nothing was sent
    void SetFilter() const;

    Bundle bundle_;
    std::string picture_;  // empty: not from a bundle
    Use use_ = Use::Read;
    bool failed_ = false, has_mipmaps_ = false;
    PictureFile::Size size_;
    struct Opaque {
        bool all = false;
        std::vector<bool> squares;  // of a few pixels, row by row
        static Opaque Of(const SDL_Surface& picture);
    };
    Opaque opaque_;
    struct Copies {
        PictureFile::Size size;  // of the picture itself
        int largest = 0;         // which copy comes first; 0: the picture itself
        Opaque opaque;
        std::vector<Pixels> pixels;
    };
    std::future<Copies> reading_;
    int largest_ = 0;             // which copy is the first on the card
    std::vector<Pixels> pixels_;  // with smaller copies; kept when they can't be read again
    SDL_Texture* native_ = nullptr;
    uint32_t card_ = 0;                       // on which the texture is
    int unsent_top_ = 0, unsent_bottom_ = 0;  // rows that were written since
    double seen_ = 0;                         // when it was last wanted
    double needed_ = 0;                       // and when with its first copy on the card
    uint64_t seen_in_ = 0;                    // and in which frame
};
