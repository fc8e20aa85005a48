#include "engine/scene/visual.h"

#include "engine/scene/node.h"

Visual::Visual() {
    if (Node* node = Node::Of(object)) node->visual = this;
}
