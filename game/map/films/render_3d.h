// The parts of films that are not on the map itself, below the object "3D_RENDER": figures that a film shows
// several times (see RenderTextureCamera). Their templates are named "Trailer/3D/TRAILER007".
#pragma once

#include <map>
#include <string>

#include "engine/scene/component.h"

std::string TrailerName(int trailer_id);  // "TRAILER007"

class Render3D : public Component {
public:
    Object TrailerLoad(int trailer_id);         // empty if the film has no such part
    Object TrailerFetch(int trailer_id) const;  // empty if it isn't loaded
    void TrailerClear(int trailer_id);

private:
    std::map<int, Object> Trailer3DbyID;
};
