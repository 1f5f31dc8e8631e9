uniform vec4 skinMatRows[3 * 32];
attribute vec4 joints, weights;

mat4 jointMatrix(float joint)
{
    int row = 3 * int(joint);
    return mat4(skinMatRows[row], skinMatRows[row + 1], skinMatRows[row + 2], vec4(0, 0, 0, 1));
}

// Applies the movement of the joints to a position (w = 1) or a direction (w = 0).
vec4 skinned(vec4 v)
{
    return v * (jointMatrix(joints.x) * weights.x + jointMatrix(joints.y) * weights.y +
                jointMatrix(joints.z) * weights.z + jointMatrix(joints.w) * weights.w);
}
