// Figures that several images show at once: a branch of objects is drawn into a texture every frame. Users of one
// kind share its texture, which goes with the last of them.
#pragma once

#include <map>
#include <memory>

#include "engine/draw/render_target.h"
#include "engine/scene/component.h"

enum class RT_Kind {
    HorseWithCarriage,
    Crows,
    Dragon,
    SmallMonster1,  // to SmallMonster10
    SmallMonster10 = SmallMonster1 + 9,
    Custom256x256,
    Custom128x128
};

class RenderTextureManager : public Component {
public:
    RenderTarget& Create(RT_Kind kind);  // one user more
    void Remove(RT_Kind kind);           // one user less
    Picture Get(RT_Kind kind) const;     // empty while nobody draws it

private:
    struct RenderTextureRecord {
        std::unique_ptr<RenderTarget> rt;
        int ref_cnt = 0;
    };
    std::map<RT_Kind, RenderTextureRecord> records_;
};

namespace GameCoreData {
Ref<RenderTextureManager> GetRenderTextureManager();  // outlives scenes
}

// Its object is the figure. It may stand outside the screen.
class RenderTextureCamera : public Component {
public:
    RT_Kind kind = RT_Kind::HorseWithCarriage;

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    Ref<RenderTextureManager> manager_;
    RenderTarget* target_ = nullptr;  // the manager's
};

// Shows the figure of a kind, as soon as there is one.
class RenderTextureRawImage : public Component {
public:
    RT_Kind kind = RT_Kind::HorseWithCarriage;
    bool RaycastTarget = true;  // takes the pointer

    void Awake() override;
    void Update() override;
};
