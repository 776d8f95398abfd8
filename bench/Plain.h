// SFML's sprites, with which benchmarks compare the game's own. Their vertices are computed one by one.
#pragma once

#include <SFML/Graphics.hpp>

inline sf::Sprite plainSprite(float x, float y) {
    sf::Sprite sprite;
    sprite.setTextureRect({0, 0, 64, 64});
    sprite.setOrigin(32, 32);
    sprite.setPosition(x, y);
    return sprite;
}

// Writes the vertices of a sprite to `to`, and returns the place for the next sprite.
inline sf::Vertex* draw(const sf::Sprite& sprite, sf::Vertex* to) {
    const sf::Transform& place = sprite.getTransform();
    const sf::FloatRect picture(sprite.getTextureRect());
    for (int corner = 0; corner < 4; ++corner) {
        const float x = corner % 2 ? picture.width : 0, y = corner / 2 ? picture.height : 0;
        *to++ = {place.transformPoint(x, y), sprite.getColor(), {picture.left + x, picture.top + y}};
    }
    return to;
}
