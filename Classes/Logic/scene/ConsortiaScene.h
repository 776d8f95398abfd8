// The guild's domain. Its buildings are tapped and moved as in the player's town.
#pragma once

#include "Classes/Logic/scene/SelfScene.h"

class ConsortiaScene : public SelfScene {
public:
    void SetMap(engine::Ptr<NormalMap> map) override;
    void MapTouched(int area, int x, int y, INode* node) override;
    // Shows a mark on the post that opens the guild's defence; `word` is the id of its text.
    void markPost(uint32_t word);

protected:
    PlayerBase& owner() const override;

private:
    INode* post() const;          // the post that opens the guild's defence; null if the map has none
    void keepClear(INode& sign);  // prevents buildings on the sign's cells
};
