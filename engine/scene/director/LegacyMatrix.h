#pragma once

#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/shader/GLProgram.h"
#include "engine/scene/director/Director.h"

// Names that older games use for the matrix stack and for some constants.
namespace cc {

inline constexpr MATRIX_STACK_TYPE currentActiveStackType = MATRIX_STACK_MODELVIEW;

inline void kmGLPushMatrix() { Director::getInstance()->pushMatrix(currentActiveStackType); }
inline void kmGLPopMatrix() { Director::getInstance()->popMatrix(currentActiveStackType); }
inline void kmGLLoadMatrix(const Mat4* mat) { Director::getInstance()->loadMatrix(currentActiveStackType, *mat); }
inline void kmGLTranslatef(float x, float y, float z)
{
    Mat4 translation;
    Mat4::createTranslation(x, y, z, &translation);
    Director::getInstance()->multiplyMatrix(currentActiveStackType, translation);
}

inline constexpr Vec2 CCPointZero = Vec2::ZERO;
inline constexpr Size CCSizeZero = Size::ZERO;
inline constexpr Rect CCRectZero = Rect::ZERO;

inline constexpr Color3B ccWHITE = Color3B::WHITE, ccYELLOW = Color3B::YELLOW, ccGREEN = Color3B::GREEN,
                         ccBLUE = Color3B::BLUE, ccRED = Color3B::RED, ccMAGENTA = Color3B::MAGENTA,
                         ccBLACK = Color3B::BLACK, ccORANGE = Color3B::ORANGE, ccGRAY = Color3B::GRAY;
inline constexpr BlendFunc kCCBlendFuncDisable = BlendFunc::DISABLE;

inline constexpr const char *kCCShader_PositionTextureColor = GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR,
                            *kCCShader_PositionTextureColorAlphaTest =
                                GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST,
                            *kCCShader_PositionColor = GLProgram::SHADER_NAME_POSITION_COLOR,
                            *kCCShader_PositionTexture = GLProgram::SHADER_NAME_POSITION_TEXTURE,
                            *kCCShader_PositionTexture_uColor = GLProgram::SHADER_NAME_POSITION_TEXTURE_U_COLOR,
                            *kCCShader_PositionTextureA8Color = GLProgram::SHADER_NAME_POSITION_TEXTURE_A8_COLOR,
                            *kCCShader_Position_uColor = GLProgram::SHADER_NAME_POSITION_U_COLOR,
                            *kCCShader_PositionLengthTexureColor = GLProgram::SHADER_NAME_POSITION_LENGTH_TEXTURE_COLOR;
inline constexpr const char *kCCUniformPMatrix_s = GLProgram::UNIFORM_NAME_P_MATRIX,
                            *kCCUniformMVMatrix_s = GLProgram::UNIFORM_NAME_MV_MATRIX,
                            *kCCUniformMVPMatrix_s = GLProgram::UNIFORM_NAME_MVP_MATRIX,
                            *kCCUniformTime_s = GLProgram::UNIFORM_NAME_TIME,
                            *kCCUniformSinTime_s = GLProgram::UNIFORM_NAME_SIN_TIME,
                            *kCCUniformCosTime_s = GLProgram::UNIFORM_NAME_COS_TIME,
                            *kCCUniformRandom01_s = GLProgram::UNIFORM_NAME_RANDOM01,
                            *kCCUniformSampler_s = GLProgram::UNIFORM_NAME_SAMPLER0,
                            *kCCUniformAlphaTestValue = GLProgram::UNIFORM_NAME_ALPHA_TEST_VALUE;
inline constexpr const char *kCCAttributeNameColor = GLProgram::ATTRIBUTE_NAME_COLOR,
                            *kCCAttributeNamePosition = GLProgram::ATTRIBUTE_NAME_POSITION,
                            *kCCAttributeNameTexCoord = GLProgram::ATTRIBUTE_NAME_TEX_COORD;

inline constexpr Vec3 KM_VEC3_NEG_Z{0, 0, -1}, KM_VEC3_POS_Z{0, 0, 1}, KM_VEC3_POS_Y{0, 1, 0}, KM_VEC3_NEG_Y{0, -1, 0},
    KM_VEC3_NEG_X{-1, 0, 0}, KM_VEC3_POS_X{1, 0, 0}, KM_VEC3_ZERO{0, 0, 0};
inline constexpr Vec2 KM_VEC2_POS_Y{0, 1}, KM_VEC2_NEG_Y{0, -1}, KM_VEC2_NEG_X{-1, 0}, KM_VEC2_POS_X{1, 0},
    KM_VEC2_ZERO{0, 0};

}
