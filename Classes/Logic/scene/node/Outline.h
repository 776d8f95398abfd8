// A line in one colour around its parent, a sprite, whatever it shows.
#pragma once

#include "engine/render/Sprite.h"

class Outline : public engine::Node {
public:
    explicit Outline(engine::Color3 color) : m_color(color) {}
    void draw(engine::Renderer& renderer) override;

private:
    engine::Color3 m_color;
};
