// What many rules and maps include: compiled once for all files of this folder.
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "engine/base/FormatText.h"
#include "engine/render/Sprite.h"
